/*
 * Runs the whole chat view against a service made up in memory, with fake timers driving its
 * polling. setUp opens a chat and returns handles: failures make a method fail, answers feed the
 * bot's replies, and the recorded calls show what was asked. Each test changes this shared state,
 * lets time pass and looks at the store, so setUp must be called anew for each chat.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { CloudMessage, CloudMethod } from '../../../supabase/functions/_cloud/contract.ts'
import type { CloudClient } from '../client/client.ts'
import { CloudError } from '../client/errors.ts'
import { offeredKeyboard } from './allowed.ts'
import { createCloudChat } from './cloudChat.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The padded number stands in for a time, because the service compares times as strings: '00009'
 * sorts before '00010', while '9' would sort after '10'.
 */
const message = (number: number, rest: Partial<CloudMessage> = {}): CloudMessage => ({
  id: `m${number}`,
  sender_id: 'bot',
  text: `${number}`,
  entities: [],
  media: [],
  pinned: false,
  created_at: String(number).padStart(5, '0'),
  ...rest,
})
const many = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => message(from + index))

/** A chat on a made-up service, where a method fails as long as it has a failure. */
async function setUp(messages: CloudMessage[] = []) {
  // Read at each call, so a test can set a failure or delete it between two passes.
  const failures: Partial<Record<CloudMethod, Error>> = {}
  const asked: [method: CloudMethod, params: object, id?: string][] = []
  const answers: string[] = []
  const files = new Map<string, File>()
  const [saved, alerts]: [string[], string[]] = [[], []]
  let picked: File[] = []

  async function call(method: CloudMethod, params: { before?: string }, id?: string) {
    // Recorded before the failure is thrown, so refused attempts are counted as well.
    asked.push([method, params, id])
    if (failures[method]) throw failures[method]
    if (method === 'getChat') return { kind: 'bot', name: 'Кофе', status: 'active', bot_status: 'active' }
    if (method === 'history') {
      // A page holds the newest 50 messages older than the given time, or the newest 50 of all
      // when none is given.
      const { before } = params
      return messages.filter(({ created_at }) => !before || created_at < before).slice(-50)
    }
    if (method === 'callback') return { callback_query_id: 'q' }
    // Each poll uses up one answer; with none left the text is undefined, as from a bot that stays
    // silent.
    if (method === 'callback.result') return { text: answers.shift(), show_alert: false }
    return {}
  }
  const chat = createCloudChat({
    chatId: 'chat',
    client: {
      call: call as CloudClient['call'],
      async upload({ name, file }) {
        files.set(name, file as File)
        return { file_id: name, mime_type: file.type, name, download_url: '' }
      },
      download: async (name) => ({ name, bytes: new Blob() }),
    },
    appState: { isVisible: () => true, observe: () => () => {} },
    refreshInbox: async () => {},
    chooseFiles: async () => picked,
    saveFile: (_, name) => void saved.push(name),
    showAlert: (_, text) => void alerts.push(text),
  })
  const close = chat.open()
  // Three seconds are enough for the view to ask the service once more.
  const pass = () => vi.advanceTimersByTimeAsync(3_000)
  // Moves no time forward, but lets the promises of the first load settle before a test looks at
  // the store.
  await vi.advanceTimersByTimeAsync(0)
  return {
    chat,
    close,
    pass,
    failures,
    answers,
    saved,
    files,
    shown: () => chat.store.getState(),
    shownIds: () => chat.store.getState().messages.map(({ id }) => id),
    pick: (...chosen: File[]) => void (picked = chosen),
    // Changes are the calls that carry an id for the request; marking as read is left out, as it
    // happens by itself.
    changes: () => asked.filter(([method, , id]) => id && method !== 'read'),
    count: (method: CloudMethod) => asked.filter(([name]) => name === method).length,
  }
}

test('older pages come on request, and what is being read there stays when new messages come in', async () => {
  const messages = many(1, 100)
  const { chat, pass, shown, shownIds, count } = await setUp(messages)
  expect([shownIds().length, shown().hasOlder]).toEqual([50, true])

  // The reader has scrolled away from the newest message, so the next pass must add m101 and m102
  // without dropping m51 from the top.
  chat.moved(false)
  messages.push(message(101), message(102))
  await pass()
  expect(shownIds().slice(0, 2)).toEqual(['m51', 'm52'])
  expect(shownIds().at(-1)).toBe('m102')

  // Back at the newest message the list shrinks to the last 50 again: 102 - 50 + 1 = 53 is the
  // first to stay.
  chat.moved(true)
  await pass()
  expect(shownIds()[0]).toBe('m53')
  const { messages: before } = shown()
  await pass()
  expect(shown().messages).toBe(before) // nothing is drawn again when nothing has changed
  // Two in all for the opening and three passes, so a pass without news marks nothing as read.
  expect(count('read')).toBe(2)

  // The first page brings m3 to m52 and the second m1 and m2, after which nothing older is left.
  await chat.showOlder()
  await chat.showOlder()
  expect([shownIds().length, shown().hasOlder]).toEqual([102, false])
})

test('a message that arrived counts as sent, whatever fails afterwards', async () => {
  const { chat, shown, failures, changes, pass } = await setUp()
  const text = () => chat.draft.store.getState().text
  chat.draft.type('Капучино')
  failures.sendMessage = new CloudError('NETWORK', 'Нет связи')
  await chat.submit()
  expect([shown().error, text()]).toEqual(['Нет связи', 'Капучино'])

  delete failures.sendMessage
  // Now the sending succeeds and only the loading after it fails, which must not bring the text
  // back into the draft.
  failures.history = new CloudError('NETWORK', 'Нет связи')
  await chat.submit()
  expect(text()).toBe('')
  const ids = changes().map(([, , id]) => id)
  expect([ids.length, new Set(ids).size]).toEqual([2, 1]) // pressed twice, known as one

  delete failures.history
  await pass()
  expect(shown().error).toBe('')
})

test('whoever writes quickly loses neither the order nor a word', async () => {
  const { chat, failures, changes } = await setUp()
  const write = (text: string) => {
    chat.draft.type(text)
    return chat.submit()
  }
  // None of the three waits for the one before, so the view itself has to queue them.
  await Promise.all([write('раз'), write('два'), write('три')])
  expect(changes().map(([, params]) => (params as { text: string }).text)).toEqual(['раз', 'два', 'три'])

  failures.sendMessage = new CloudError('NETWORK', 'Нет связи')
  const failing = write('четыре')
  // Queued behind a message that is about to fail. Both return to the draft, ahead of what has
  // been typed since, one per line.
  void write('пять')
  chat.draft.type('шесть')
  await failing
  expect(chat.draft.store.getState().text).toBe('четыре\nпять\nшесть')
  expect(changes()).toHaveLength(4) // the fifth would have come before the fourth
})

test('an error can be read although the next pass succeeds', async () => {
  const { chat, shown, failures, pass } = await setUp()
  failures.block = new CloudError('LIMIT', 'Слишком часто')
  await chat.block(true)
  // The first pass after a failed action leaves its error standing; after two more it is gone.
  await pass()
  expect(shown().error).toBe('Слишком часто')
  await pass()
  await pass()
  expect(shown().error).toBe('')
})

test('a change keeps the formatting, and leaves alone what was being written', async () => {
  const entities = [{ type: 'link' as const, offset: 0, length: 4, url: 'https://a.example' }]
  const { chat, pick, changes } = await setUp()
  const draft = () => chat.draft.store.getState()
  pick(new File(['1'], 'menu.png', { type: 'image/png' }))
  chat.draft.type('Черновик')
  await chat.attach()

  chat.draft.edit(message(1, { text: 'Меню', entities }))
  // The link covers the first 4 characters, 'Меню', and the new words come after them, so its
  // offset and length stay as they were.
  chat.draft.type('Меню на завтра')
  await chat.submit()
  // This message has media, so its text is changed as a caption and by another method than the
  // first edit.
  chat.draft.edit(message(2, { text: 'Фото', media: [{ file_id: 'f', type: 'photo' }] }))
  chat.draft.toggleBold()
  await chat.submit()
  await chat.say('Повторить заказ')
  // Two edits and a keyboard button later, the text and the uploaded file of the unsent message
  // are back.
  expect([draft().text, draft().media.length]).toEqual(['Черновик', 1])

  await chat.submit()
  expect(draft()).toMatchObject({ text: '', media: [] })
  const to = { chat_id: 'chat' }
  const bold = { type: 'bold', offset: 0, length: 4 }
  expect(changes().map(([method, params]) => [method, params])).toEqual([
    ['editMessageText', { ...to, message_id: 'm1', text: 'Меню на завтра', entities }],
    ['editMessageCaption', { ...to, message_id: 'm2', caption: 'Фото', entities: [bold] }],
    ['sendMessage', { ...to, text: 'Повторить заказ', entities: [] }],
    [
      'sendMediaGroup',
      { ...to, media: [{ file_id: 'menu.png', type: 'photo' }], caption: 'Черновик', entities: [] },
    ],
  ])
})

test('too many files, or one that is too large, are refused before any is uploaded', async () => {
  const { chat, pick, shown, files } = await setUp()
  const small = new File(['1'], 'a.txt')
  pick(...Array.from({ length: 11 }, () => small))
  await chat.attach()
  expect(shown().error).toBe('В альбоме может быть до 10 файлов')
  // Overrides the size of an empty file, one byte above the limit, without allocating that much
  // memory.
  pick(small, Object.defineProperty(new File([], 'b.mov'), 'size', { value: 52_428_801 }))
  await chat.attach()
  expect(shown().error).toBe('Файл должен быть не больше 50 MiB')
  expect(files.size).toBe(0)
})

test('a bot answers a pressed button within a few seconds, or not at all', async () => {
  const { chat, answers, shown, count, close } = await setUp()
  // The first two polls find nothing to show and the third brings the time, all within 2.4
  // seconds.
  answers.push('', '', '09:15')
  void chat.press('m1', 'time')
  await vi.advanceTimersByTimeAsync(2_400)
  expect(shown().notice).toBe('09:15')

  void chat.press('m1', 'time')
  await vi.advanceTimersByTimeAsync(10_000)
  // Three polls for the first press and five for the second, after which the view gives up.
  expect(count('callback.result')).toBe(3 + 5)

  answers.push('поздно')
  void chat.press('m1', 'time')
  await vi.advanceTimersByTimeAsync(0)
  // Closing ends the wait: the answer is ready, but the notice keeps its earlier text.
  close()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(shown().notice).toBe('09:15')
})

test('a chat that is closed to somebody shows nothing of itself, until it is open again', async () => {
  const { chat, shown, shownIds, failures, pass, count, close, saved } = await setUp(many(1, 2))
  // A refusal clears the chat and its messages, where a lost connection would only report an
  // error.
  failures.history = new CloudError('FORBIDDEN', 'Канал закрыт')
  await pass()
  expect([shown().chat, shownIds(), shown().error]).toEqual([null, [], 'Канал закрыт'])
  delete failures.history
  await pass()
  expect([shown().chat?.name, shownIds(), shown().error]).toEqual(['Кофе', ['m1', 'm2'], ''])

  const before = count('getChat')
  expect(await chat.leave()).toBe(true)
  expect(count('getChat')).toBe(before) // it would be refused
  // The chat is closed while the file is still being fetched, so nothing may be saved once it
  // arrives.
  const opening = chat.openFile('a.pdf')
  close()
  await opening
  expect(saved).toEqual([])
})

// Messages run from oldest to newest. The second has no markup and leaves the first one's keyboard
// in place; the third removes it.
test('the newest message that speaks of a keyboard decides about it', () => {
  const menu = message(1, { reply_markup: { keyboard: [[{ text: 'Да' }], [{ text: 'Нет' }]] } })
  const gone = message(3, { reply_markup: { remove_keyboard: true } })
  expect(offeredKeyboard([menu, message(2)]).map(({ text }) => text)).toEqual(['Да', 'Нет'])
  expect(offeredKeyboard([menu, message(2), gone])).toEqual([])
})
