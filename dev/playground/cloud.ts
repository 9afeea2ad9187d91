// Made-up bots and channels that answer at once and remember what is done with them until the page is loaded again.
import type {
  CloudChat,
  CloudInboxChat,
  CloudMessage,
  CloudMethod,
  CloudMethods,
  CloudResult,
} from '../../supabase/functions/_cloud/contract.ts'
import { CloudError } from '../../src/cloud/client/errors.ts'
import type { Cloud } from '../../src/cloud/index.ts'
import { createInbox } from '../../src/cloud/inbox/inbox.ts'
import { appState } from '../../src/page/appState.ts'
import { madeUpOwner } from './cloudOwner.ts'
import { paint } from './files.ts'
import { ME } from './people.ts'

/** "slow" answers after a while, "broken" never. */
export type CloudSample = 'full' | 'empty' | 'slow' | 'broken'

/**
 * One record serves both the inbox and the open chat, so a change made by one method shows in the
 * answers of the others.
 */
type MadeUpChat = CloudInboxChat & { chat: Partial<CloudChat>; messages: CloudMessage[] }
/**
 * Ties each method to its parameters and result in the contract; it may answer at once or with a
 * promise.
 */
export type MadeUpMethods = {
  [M in CloudMethod]: (params: CloudMethods[M]['params']) => CloudResult<M> | Promise<CloudResult<M>>
}

/**
 * The chats below get the numbers 1 to 4, so `idOf(1)` in `joinInvite` means the first of them.
 */
const idOf = (number: number) => `c10d0000-0000-4000-8000-${String(number).padStart(12, '0')}`
const ago = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString()

/**
 * `rest` comes last, so it can replace any default, the sender above all: without one the message
 * comes from the chat itself.
 */
function message(text: string, minutes: number, rest: Partial<CloudMessage> = {}): CloudMessage {
  const id = crypto.randomUUID()
  return {
    id,
    sender_id: 'chat',
    text,
    entities: [],
    media: [],
    pinned: false,
    created_at: ago(minutes),
    ...rest,
  }
}

/**
 * Spread first into each channel, which then overrides what differs, as the owned one does with
 * `is_owner`.
 */
const channel = {
  kind: 'channel',
  status: 'active',
  is_owner: false,
  is_public: true,
  subscribed: true,
} as const
const bot = { kind: 'bot', status: 'active', blocked: false, bot_status: 'active' } as const

/**
 * A function, so that each cloud gets records of its own to change, with times counted from its
 * making. The house channel's numbered notices come a day apart, from 121 days ago to 2 days ago,
 * which makes its history longer than two pages.
 */
const chats = (): MadeUpChat[] =>
  [
    {
      name: 'Ладога сегодня',
      username: 'ladoga_today',
      unread: 0,
      minutes: 0.5,
      chat: {
        ...channel,
        description: 'Погода, вода и тропы вокруг озера, каждое утро в семь.',
        member_count: 948,
        avatar_file_id: 'hills',
      },
      messages: [
        message('Маяк открыт для подъёма до 20:00. Последний катер с острова отходит в 20:30.', 1500, {
          pinned: true,
        }),
        message('Рассвет у дальней стоянки. Ветер слабый, вода 9 градусов, к полудню обещают солнце.', 60, {
          media: [{ file_id: 'dawn', type: 'photo' }],
        }),
        message('Обновили карту троп на октябрь: мостик у второй стоянки размыло, обход отмечен.', 0.5, {
          entities: [{ type: 'bold', offset: 9, length: 11 }],
          media: [{ file_id: 'map', type: 'document' }],
          edited_at: ago(0.4),
        }),
      ],
    },
    {
      name: 'Кофе на Речной',
      username: 'rechnaya_coffee_bot',
      unread: 2,
      minutes: 1.5,
      chat: { ...bot, description: 'Закажите кофе по дороге и заберите без очереди.', activity: 'typing' },
      messages: [
        message('Капучино на овсяном, к 9:15', 4, { sender_id: ME }),
        message('Капучино 0,3 на овсяном молоке, 290 ₽. Заберёте в 9:15 на Речной, 8?', 3, {
          entities: [{ type: 'bold', offset: 32, length: 5 }],
          reply_markup: {
            inline_keyboard: [
              [
                { text: 'Всё верно', callback_data: 'yes' },
                { text: 'Другое время', callback_data: 'time' },
              ],
              [{ text: 'Меню на сайте', url: 'https://coffee.example' }],
            ],
          },
        }),
        message('Готово, ждём вас к 9:15', 1.5, {
          reply_markup: { keyboard: [[{ text: 'Повторить заказ' }, { text: 'Где мой кофе?' }]] },
        }),
      ],
    },
    {
      name: 'Дом на Речной, 14',
      unread: 12,
      minutes: 3.5,
      chat: {
        ...channel,
        is_public: false,
        is_owner: true,
        permissions: ['publish', 'edit', 'delete', 'members', 'admins'],
        description: 'Новости подъездов и двора.',
        member_count: 64,
      },
      messages: [
        ...Array.from({ length: 120 }, (_, day) =>
          message(`${day + 1}. Показания счётчиков передайте до вечера`, 1440 * (121 - day)),
        ),
        message('Горячую воду дадут к вечеру', 3.5),
      ],
    },
    {
      name: 'Библиотека № 3, читальный зал и абонемент на набережной',
      username: 'biblioteka3_bot',
      unread: 0,
      minutes: 2000,
      chat: { ...bot },
      messages: [],
    },
  ].map(({ minutes, ...chat }, index) => ({
    ...chat,
    id: idOf(index + 1),
    kind: chat.chat.kind,
    preview: chat.messages.at(-1)?.text ?? '',
    updated_at: ago(minutes),
  })) as MadeUpChat[]

const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

export function madeUpCloud(sample: CloudSample): Cloud {
  // Everything the methods remember is in this list. The empty sample only starts without chats:
  // channels can still be created in it.
  const all = sample === 'empty' ? [] : chats()
  const nothing = () => ({})
  // Throws instead of answering undefined, so the methods that use it needn't check. As `call` is
  // async, its callers see a rejected promise.
  const find = (id: string) => {
    const found = all.find((chat) => chat.id === id)
    if (!found) throw new CloudError('NOT_FOUND', 'Чат не найден')
    return found
  }
  // Stands in for any method that isn't listed below, so a page that asks for one gets an error it
  // can show.
  const unsupported = () => {
    throw new CloudError('INVALID', 'Здесь это не придумано')
  }
  // Both subscribing and leaving end ownership; they differ in `subscribed` alone.
  const owned = (subscribed: boolean) => ({ subscribed, is_owner: false })

  // The owner's methods are spread first, so one of the same name below wins.
  const methods: Partial<MadeUpMethods> = {
    ...madeUpOwner(),
    capabilities: () => ({ enabled: true }),
    // Picks the fields one by one to keep details and messages out of the list. `username` is left
    // out altogether when a chat has none.
    inbox: () =>
      all.map(({ id, kind, name, username, unread, preview, updated_at }) => ({
        id,
        kind,
        name,
        unread,
        preview,
        updated_at,
        ...(username && { username }),
      })),
    // The service is always among the candidates, while a chat without a username can't be found:
    // "речной" finds the coffee bot but not the house channel. Case doesn't matter, and an empty
    // query matches every candidate.
    search: ({ query }) =>
      [
        {
          id: idOf(90),
          kind: 'service',
          name: 'Мастер ботов',
          username: 'talvek_bots',
          official: true,
        } as const,
        ...all.flatMap(({ id, kind, name, username }) =>
          username ? [{ id, kind, name, username, official: false }] : [],
        ),
      ].filter(({ name, username }) => `${name} ${username}`.toLowerCase().includes(query.toLowerCase())),
    resolve({ username }) {
      const found = all.find((chat) => chat.username === username)
      if (!found) throw new CloudError('NOT_FOUND', 'Такого имени нет. Проверьте ссылку.')
      return { id: found.id, name: found.name, description: found.chat.description ?? '' }
    },
    // A bot's chat has the same id as the bot, so there is nothing to look up, and an unknown id
    // only fails in the next call that uses `find`.
    start: ({ bot_id }) => ({ id: bot_id }),
    getChat(params) {
      const { name, username, chat } = find(params.chat_id)
      return { name, username, ...chat } as CloudChat
    },
    // The newest 50 messages older than `before`, oldest first. The comparison is strict, so
    // passing the time of the earliest message already there doesn't bring it again: the house
    // channel's 121 messages come as 50, 50 and 21. ISO times compare correctly as text.
    history: ({ chat_id, before }) =>
      find(chat_id)
        .messages.filter(({ created_at }) => !before || created_at < before)
        .slice(-50),
    // Changes the shared record, so the next `inbox` shows nothing unread.
    read({ chat_id }) {
      find(chat_id).unread = 0
      return {}
    },
    sendMessage({ chat_id, text, entities, reply_to_message_id }) {
      const chat = find(chat_id)
      chat.messages = [
        ...chat.messages,
        message(text, 0, { sender_id: ME, entities, ...(reply_to_message_id && { reply_to_message_id }) }),
      ]
      // The inbox shows these two, which aren't worked out from the messages. Editing or deleting
      // the last message therefore leaves the preview as it was, and the chat keeps its place in
      // the list.
      Object.assign(chat, { preview: text, updated_at: ago(0) })
      return {}
    },
    editMessageText({ chat_id, message_id, text, entities }) {
      const chat = find(chat_id)
      // An id that matches no message changes nothing and is no error; the same goes for deleting.
      chat.messages = chat.messages.map((message) =>
        message.id === message_id ? { ...message, text, entities, edited_at: ago(0) } : message,
      )
      return {}
    },
    deleteMessage({ chat_id, message_id }) {
      const chat = find(chat_id)
      chat.messages = chat.messages.filter(({ id }) => id !== message_id)
      return {}
    },
    subscribe({ chat_id }) {
      Object.assign(find(chat_id).chat, owned(true))
      return {}
    },
    leaveChat({ chat_id }) {
      Object.assign(find(chat_id).chat, owned(false))
      return {}
    },
    mute: nothing,
    // Each press gets the same id, and `callback.result` answers the same text whatever was
    // pressed.
    callback: () => ({ callback_query_id: 'pressed' }),
    'callback.result': () => ({ text: 'Уже варим', show_alert: false }),
    block({ chat_id, blocked }) {
      find(chat_id).chat.blocked = blocked
      return {}
    },
    // A token ending in 1 leaves the request pending; any other joins the first chat at once.
    joinInvite: ({ token }) =>
      token.endsWith('1') ? { status: 'pending' } : { chat_id: idOf(1), status: 'joined' },
    'channels.create'({ name, description, is_public, username }) {
      // The only name that counts as taken. The list isn't consulted, so it is refused in the
      // empty sample too.
      if (username === 'ladoga_today') throw new CloudError('NAME_TAKEN', 'Это имя уже занято')
      const id = crypto.randomUUID()
      // Goes to the front, so the new channel leads the inbox.
      all.unshift({
        id,
        kind: 'channel',
        name,
        ...(username && { username }),
        unread: 0,
        preview: '',
        updated_at: ago(0),
        chat: {
          ...channel,
          is_public,
          is_owner: true,
          permissions: ['publish', 'edit', 'delete', 'members', 'admins'],
          description,
          member_count: 1,
        },
        messages: [],
      })
      return { id }
    },
  }

  const call: Cloud['client']['call'] = async (method, params) => {
    // `capabilities` and `inbox` answer in every sample, so the list of chats appears even when
    // what is opened from it takes three seconds or fails.
    if (sample === 'slow' && method !== 'capabilities' && method !== 'inbox') await wait(3000)
    const isAsked = method !== 'capabilities' && method !== 'inbox'
    if (sample === 'broken' && isAsked)
      throw new CloudError('NETWORK', 'Не удалось связаться с сервером. Повторите попытку.')
    // The page gets copies. Without them it would hold the very objects that `read` or
    // `sendMessage` change later, and would see changes it never asked for.
    return structuredClone(await (methods[method] ?? unsupported)(params)) as CloudResult<typeof method>
  }

  return {
    client: {
      call,
      assertSession: async () => {},
      // Keeps nothing of the file but its name and type; a later download of the new id gives a
      // painted picture.
      upload: async ({ name, file }) => ({
        file_id: crypto.randomUUID(),
        mime_type: file.type,
        name,
        download_url: '',
      }),
      // Every id gives a painted JPEG of 640 by 640, even that of a document; only "hills" has a
      // hue of its own.
      async download(id) {
        const { canvas } = paint(640, 640, id === 'hills' ? 190 : 20)
        const bytes = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg'))
        return { name: `${id}.jpg`, bytes: bytes! }
      },
    },
    inbox: createInbox({ call, appState }),
  }
}
