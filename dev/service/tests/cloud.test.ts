/*
 * Runs the cloud methods end to end against a started service, through the accounts of several
 * people, a client with no account and a bot's token. Calls made with ask and askAsBot reject when
 * the service refuses, so tests match the rejection; answer hands back the response instead, so a
 * refusal can be read as data. The people, the bot and the service are made once and shared, and
 * the tests lean on what earlier ones left behind: a block set in the first is still in force in
 * the second, and a channel renamed in one is searched for by its new name in the next. They
 * therefore have to run in the order written.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import type { ChannelPermission, CloudMethod } from '../../../supabase/functions/_cloud/contract.ts'
import { botMethods, methods } from '../../../supabase/functions/_cloud/methods/index.ts'
import { type Service, startService } from '../index.ts'
import { answer, ask, askAsBot, makeBot, type Visitor, visitor } from './cloudPeople.ts'
import { connect, done } from './person.ts'

/**
 * Also used as the exact expected value of an owner's permissions, and arrays are compared in
 * order, so this order has to match the one getChat returns.
 */
const all: ChannelPermission[] = ['publish', 'edit', 'delete', 'members', 'admins']

let service: Service
/**
 * The const assertion turns these strings into the key type of people, so a misspelt name fails to
 * compile.
 */
const names = ['anna', 'boris', 'vera', 'gleb', 'dina'] as const
/** Anna owns the channels, Boris helps her, Vera reads; Gleb knows nobody, Dina was banned. */
const people = {} as Record<(typeof names)[number], Visitor>
/**
 * Owned by Anna; its id is what people start or appoint, its token is what askAsBot signs in with.
 */
let bot: Awaited<ReturnType<typeof makeBot>>

// The bot comes last because it needs Anna's account to exist.
beforeAll(async () => {
  service = await startService()
  for (const name of names) people[name] = await visitor(service, name)
  bot = await makeBot(people.anna, 'echo_bot')
})
afterAll(() => service.close())

test('a person starts a bot and writes; the bot hears of it, but not who it is', async () => {
  const { boris } = people
  const { id: chat_id } = await ask(boris, 'start', { bot_id: bot.id })
  // Starting twice gives the same chat, not a second one.
  expect(await ask(boris, 'start', { bot_id: bot.id })).toEqual({ id: chat_id })
  // The entity covers the first six characters, the word "Привет".
  const message = {
    chat_id,
    text: 'Привет, бот',
    entities: [{ type: 'bold' as const, offset: 0, length: 6 }],
  }
  const key = crypto.randomUUID()
  // Three sends race with one idempotency key. They must all succeed yet leave one message, which
  // the empty rest of the history shows below.
  await Promise.all([1, 2, 3].map(() => ask(boris, 'sendMessage', message, key)))
  const [own, ...others] = await ask(boris, 'history', { chat_id })
  expect(others).toEqual([])
  expect(own).toMatchObject({ text: 'Привет, бот', entities: message.entities, sender_id: boris.id })
  // Unread is 0 because the single message is Boris's own, and the chat's time is that of this
  // message.
  expect(await ask(boris, 'inbox', {})).toMatchObject([
    {
      id: chat_id,
      kind: 'bot',
      name: 'Магазин',
      unread: 0,
      preview: 'Привет, бот',
      updated_at: own.created_at,
    },
  ])
  // Blocking closes the chat to Boris too: his next message is refused, and the bot's list of
  // updates must show no trace of it.
  await ask(boris, 'block', { chat_id, blocked: true })
  await expect(ask(boris, 'sendMessage', { ...message, text: 'Ещё одно' })).rejects.toMatchObject({
    code: 'FORBIDDEN',
  })
  // The bot gets a name and no id. toEqual fails on extra fields, so an id added to from would
  // break the test, and sender_id is expected to be the chat's id in place of Boris's own.
  const from = { name: 'boris' }
  expect(await askAsBot(service, bot.token, 'updates', {})).toEqual([
    { id: 1, type: 'started', chat_id, from },
    { id: 2, type: 'message', chat_id, from, message: { ...own, sender_id: chat_id } },
    { id: 3, type: 'blocked', chat_id, from, blocked: true },
  ])
})

test('a bot writes where it was started and not blocked, and in channels that let it publish', async () => {
  const { anna, boris, vera } = people
  // Turns the outcome into a string, "ok" or the refusal code, so several attempts can be compared
  // in one array.
  const say = (chat_id: string) =>
    askAsBot(service, bot.token, 'sendMessage', { chat_id, text: 'Новость', entities: [] }).then(
      () => 'ok',
      ({ code }: { code: string }) => code,
    )
  // Returns the chat from the previous test, still blocked: starting again does not lift the
  // block, as the first FORBIDDEN below shows.
  const { id: chat } = await ask(boris, 'start', { bot_id: bot.id })
  // Vera's chat is with a different bot, so this bot's token must not even learn that it exists.
  const other = await ask(vera, 'start', { bot_id: (await makeBot(anna, 'other_bot')).id })
  const { id: channel } = await ask(anna, 'channels.create', {
    name: 'Сводки',
    description: '',
    is_public: true,
    creates_join_request: false,
    username: 'svodki',
  })
  const appoint = (permissions: ChannelPermission[]) =>
    ask(anna, 'channels.setAdministrator', {
      chat_id: channel,
      actor_id: bot.id,
      actor_kind: 'bot',
      permissions,
    })
  // A blocked chat is known to the bot, hence FORBIDDEN; another bot's chat and a channel it has
  // no post in both look as if they were not there.
  expect([await say(chat), await say(other.id), await say(channel)]).toEqual([
    'FORBIDDEN',
    'NOT_FOUND',
    'NOT_FOUND',
  ])
  await ask(boris, 'block', { chat_id: chat, blocked: false })
  await appoint(['publish'])
  expect([await say(chat), await say(channel)]).toEqual(['ok', 'ok'])
  // Appointing replaces the earlier permissions: with edit alone, the publish right granted a
  // moment ago is gone.
  await appoint(['edit'])
  expect(await say(channel)).toBe('FORBIDDEN')
  // An empty list takes the bot off the administrators, so the answer changes from FORBIDDEN to
  // NOT_FOUND.
  await appoint([])
  expect(await say(channel)).toBe('NOT_FOUND')
})

/** What each of them hears: "ok", or the code of the refusal. */
async function answers(method: CloudMethod, params: () => Promise<object> | object) {
  const heard: Record<string, string> = {}
  // The extra entry is a client that has not signed in, expected to get UNAUTHORIZED.
  for (const [name, who] of Object.entries({ ...people, nobody: { client: connect(service) } })) {
    // params is called afresh for each person, so a method that uses up its target, such as
    // deleting a message, finds a new one for the next caller.
    const response = await answer(who, method, await params())
    heard[name] = response.ok ? 'ok' : response.error.code
  }
  return heard
}

// The tests inside share these two channels and change them as they go: rights, name and
// visibility carry over from one to the next.
describe('a channel', () => {
  let open: string
  let closed: string

  beforeAll(async () => {
    const { anna, vera, dina } = people
    // The double space is deliberate: getChat later expects it folded into one, just as the
    // username News_24 is expected in lower case.
    const channel = { name: 'Новости  Науки', description: '', creates_join_request: false }
    open = (await ask(anna, 'channels.create', { ...channel, is_public: true, username: 'News_24' })).id
    closed = (await ask(anna, 'channels.create', { ...channel, is_public: false })).id
    await ask(anna, 'createChatInviteLink', { chat_id: closed, creates_join_request: false })
    const [{ token }] = await ask(anna, 'channels.invites', { chat_id: closed })
    for (const who of [vera, dina]) {
      await ask(who, 'subscribe', { chat_id: open })
      expect(await ask(who, 'joinInvite', { token })).toEqual({ chat_id: closed, status: 'joined' })
    }
    // Dina is banned after joining, so she has been a member of both channels; the link that let
    // her in must not let her back.
    for (const chat_id of [open, closed])
      await ask(anna, 'banChatMember', { chat_id, user_id: dina.id, actor_kind: 'user' })
    await expect(ask(dina, 'joinInvite', { token })).rejects.toMatchObject({ code: 'FORBIDDEN' })
  })

  test('is read by those who may see it', async () => {
    const banned = { dina: 'FORBIDDEN', nobody: 'UNAUTHORIZED' }
    const everybody = { anna: 'ok', boris: 'ok', vera: 'ok', gleb: 'ok', ...banned }
    // In the closed channel outsiders get NOT_FOUND, which does not reveal that it exists, while
    // banned Dina gets FORBIDDEN.
    const members = { ...everybody, boris: 'NOT_FOUND', gleb: 'NOT_FOUND' }
    for (const method of ['getChat', 'history', 'read', 'mute'] as const) {
      // The method's name is put on both sides so that a failed comparison says which method it
      // was.
      expect([method, await answers(method, () => ({ chat_id: open, muted: true }))]).toEqual([
        method,
        everybody,
      ])
      expect([method, await answers(method, () => ({ chat_id: closed, muted: true }))]).toEqual([
        method,
        members,
      ])
    }
    // Knowing the id of a closed channel is not enough to subscribe; those already inside get "ok"
    // again.
    expect(await answers('subscribe', () => ({ chat_id: closed }))).toEqual(members)
    // The count of 2 is Anna and Vera. Dina's ban removed her, and Boris and Gleb, who have just
    // read and muted the channel, did not become members by it.
    expect(await ask(people.vera, 'getChat', { chat_id: open })).toEqual({
      kind: 'channel',
      name: 'Новости Науки',
      username: 'news_24',
      status: 'active',
      is_owner: false,
      is_public: true,
      permissions: [],
      member_count: 2,
      subscribed: true,
    })
  })

  // Makes a fresh message and takes its id from the end of the history, where the newest stands.
  const post = async () => {
    await ask(people.anna, 'sendMessage', { chat_id: open, text: 'Запись', entities: [] })
    return { message_id: (await ask(people.anna, 'history', { chat_id: open })).at(-1)!.id }
  }
  // Takes the first link in the list as the one just made, unlike post and request, which take the
  // last item. The link asks for approval, which request depends on.
  const invite = async () => {
    await ask(people.anna, 'createChatInviteLink', { chat_id: open, creates_join_request: true })
    const [{ id, token }] = await ask(people.anna, 'channels.invites', { chat_id: open })
    return { invite_id: id, token }
  }
  const request = async () => {
    const { token } = await invite()
    // A new visitor each time, since the request has to be a new one; the random part keeps
    // usernames from colliding.
    const somebody = await visitor(service, `u${crypto.randomUUID().slice(0, 8)}`)
    expect(await ask(somebody, 'joinInvite', { token })).toEqual({ status: 'pending' })
    return { request_id: (await ask(people.anna, 'getChatJoinRequests', { chat_id: open })).at(-1)!.id }
  }
  const reader = async () => {
    const somebody = await visitor(service, `u${crypto.randomUUID().slice(0, 8)}`)
    await ask(somebody, 'subscribe', { chat_id: open })
    // The same id goes under both names, because banning reads user_id and appointing reads
    // actor_id.
    return { user_id: somebody.id, actor_id: somebody.id, actor_kind: 'user' }
  }

  // Each row holds a method, the one right it needs, and a maker of its parameters without
  // chat_id, which the test adds.
  test.each<[CloudMethod, ChannelPermission, () => Promise<object> | object]>([
    ['sendMessage', 'publish', () => ({ text: 'Запись' })],
    ['editMessageText', 'edit', async () => ({ ...(await post()), text: 'Лучше' })],
    ['pinChatMessage', 'edit', post],
    ['unpinChatMessage', 'edit', post],
    ['deleteMessage', 'delete', post],
    ['channels.members', 'members', () => ({})],
    ['channels.invites', 'members', () => ({})],
    ['getChatJoinRequests', 'members', () => ({})],
    ['createChatInviteLink', 'members', () => ({ creates_join_request: false })],
    ['revokeChatInviteLink', 'members', invite],
    ['approveChatJoinRequest', 'members', request],
    ['declineChatJoinRequest', 'members', request],
    ['banChatMember', 'members', reader],
    ['unbanChatMember', 'admins', reader],
    ['channels.candidates', 'admins', () => ({ query: 'ver' })],
    ['channels.setAdministrator', 'admins', async () => ({ ...(await reader()), permissions: ['admins'] })],
  ])('lets nobody do %s without the right "%s"', async (method, right, params) => {
    const help = (permissions: ChannelPermission[]) =>
      ask(people.anna, 'channels.setAdministrator', {
        chat_id: open,
        actor_id: people.boris.id,
        actor_kind: 'user',
        permissions,
      })
    const refused = { vera: 'FORBIDDEN', gleb: 'FORBIDDEN', dina: 'FORBIDDEN', nobody: 'UNAUTHORIZED' }
    // chat_id is written last, so nothing from params can replace it.
    const asked = async () => ({ ...(await params()), chat_id: open })
    // Two passes per row. For deleteMessage, Boris first holds only delete and succeeds, then
    // holds publish, edit, members and admins and is refused. So the right is both sufficient and
    // necessary, and no other stands in for it. Anna, the owner, passes both times.
    await help([right])
    expect(await answers(method, asked)).toEqual({ anna: 'ok', boris: 'ok', ...refused })
    await help(all.filter((other) => other !== right))
    expect(await answers(method, asked)).toEqual({ anna: 'ok', boris: 'FORBIDDEN', ...refused })
  })

  test('counts what somebody has not read yet, without what was deleted', async () => {
    const { anna, vera } = people
    const unread = async (who: Visitor) => (await ask(who, 'inbox', {})).find(({ id }) => id === open)!.unread
    // Clears what earlier tests posted, so the count starts from a known 0.
    await ask(vera, 'read', { chat_id: open })
    expect(await unread(vera)).toBe(0)
    await post()
    // Two posts are made and the second is deleted, leaving Vera 1 unread; Anna, who wrote them,
    // has 0.
    await ask(anna, 'deleteMessage', { chat_id: open, ...(await post()) })
    expect([await unread(vera), await unread(anna)]).toEqual([1, 0])
  })

  test('belongs to its owner, whom nobody can remove', async () => {
    const { anna, boris } = people
    const owner = { chat_id: open, user_id: anna.id, actor_id: anna.id, actor_kind: 'user' as const }
    // Boris gets every right first, so the refusals that follow come from ownership and not from a
    // missing permission.
    await ask(anna, 'channels.setAdministrator', { ...owner, actor_id: boris.id, permissions: all })
    // Renames the channel to "Наука", which the search test after this one looks for. The username
    // stays the same, as changing it is refused even to the owner.
    const update = {
      chat_id: open,
      name: 'Наука',
      description: 'О науке',
      is_public: true,
      username: 'news_24',
    }
    expect(await answers('channels.update', () => update)).toMatchObject({ anna: 'ok', boris: 'FORBIDDEN' })
    await expect(ask(anna, 'channels.update', { ...update, username: 'other' })).rejects.toThrow(
      'нельзя изменить',
    )
    await expect(ask(boris, 'banChatMember', owner)).rejects.toThrow('Владельца')
    await expect(ask(boris, 'channels.setAdministrator', { ...owner, permissions: [] })).rejects.toThrow(
      'владельца',
    )
    await expect(ask(anna, 'leaveChat', { chat_id: open })).rejects.toThrow('Владелец')
  })

  test('is found while it is public, and its name stays taken', async () => {
    const { anna, gleb } = people
    const found = async (query: string) =>
      (await ask(gleb, 'search', { query })).map(({ username }) => username)
    // Found by the start of its username, with the @ sign, by the start of its name, and by the
    // name in Latin letters.
    for (const query of ['@news', 'наук', 'nauka', '']) expect(await found(query)).toContain('news_24')
    // "ука" is the end of "Наука", so a match inside a word does not count. The next query is made
    // of characters that are operators in a PostgreSQL text search; it must find nothing rather
    // than fail or match everything.
    for (const query of ['ука', "' | !x:* \\", '!!!']) expect(await found(query)).toEqual([])
    // Resolving ignores case: the stored username is news_24.
    const link = { kind: 'channel' as const, username: 'News_24' }
    expect(await ask(gleb, 'resolve', link)).toMatchObject({ id: open, name: 'Наука' })
    const hidden = { chat_id: open, name: 'Наука', description: '', is_public: false }
    await ask(anna, 'channels.update', hidden)
    expect(await found('наук')).toEqual([])
    await expect(ask(gleb, 'resolve', link)).rejects.toMatchObject({ code: 'NOT_FOUND' })
    // The name is still held by the hidden channel, so Gleb cannot take it while its owner has it
    // closed.
    const another = { ...hidden, is_public: true, creates_join_request: false, username: 'news_24' }
    await expect(ask(gleb, 'channels.create', another)).rejects.toMatchObject({ code: 'NAME_TAKEN' })
    await ask(anna, 'channels.update', { ...hidden, is_public: true, username: 'news_24' })
  })

  test('outlives its owner while somebody else looks after it', async () => {
    const { gleb, vera } = people
    const channel = { name: 'Канал', description: '', is_public: false, creates_join_request: false }
    // Two channels alike except that the first gets an administrator, so the difference in their
    // fate comes from her.
    const [kept, alone] = [
      await ask(gleb, 'channels.create', channel),
      await ask(gleb, 'channels.create', channel),
    ]
    await ask(gleb, 'channels.setAdministrator', {
      chat_id: kept.id,
      actor_id: vera.id,
      actor_kind: 'user',
      permissions: ['publish'],
    })
    await done(gleb.client.rpc('delete_current_anonymous_account'))
    // Vera had publish alone and was never subscribed by a call of her own, yet she ends up owner
    // with all rights and the single member.
    expect(await ask(vera, 'getChat', { chat_id: kept.id })).toMatchObject({
      is_owner: true,
      permissions: all,
      member_count: 1,
    })
    await expect(ask(vera, 'getChat', { chat_id: alone.id })).rejects.toMatchObject({ code: 'NOT_FOUND' })
    // The old account no longer exists, and later tests still use people.gleb, so a new visitor
    // takes the place.
    people.gleb = await visitor(service, 'gleb2')
  })
})

test('a file is read by those who see the message with it, as long as it stands', async () => {
  const { anna, vera, gleb } = people
  const channel = { name: 'Файлы', description: '', is_public: false, creates_join_request: false }
  const { id: chat_id } = await ask(anna, 'channels.create', channel)
  const member = { chat_id, actor_id: vera.id, actor_kind: 'user' as const }
  await ask(anna, 'channels.setAdministrator', { ...member, permissions: ['publish'] })
  const file_id = crypto.randomUUID()
  // The row is written straight into the database, with no upload: the test reads the file's
  // description, not its bytes.
  await service.query(
    `insert into cloud.files (id, owner_kind, owner_id, name, mime_type, byte_size)
    values ($1, 'user', $2, 'Кот.png', 'image/png', 5)`,
    [file_id, anna.id],
  )
  const album = { chat_id, media: [{ file_id, type: 'photo' as const }], caption: '', entities: [] }
  // Vera may publish here, so the refusal concerns the file itself: she can't send a file of
  // Anna's that she has not been shown.
  await expect(ask(vera, 'sendMediaGroup', album)).rejects.toThrow('Файл не найден')
  await expect(ask(vera, 'getFile', { file_id })).rejects.toMatchObject({ code: 'NOT_FOUND' })
  await ask(anna, 'sendMediaGroup', album)
  const [message] = await ask(vera, 'history', { chat_id })
  // A channel post carries the channel's id as sender, not that of the person who wrote it.
  expect(message.sender_id).toBe(chat_id)
  expect(await ask(vera, 'getFile', { file_id })).toMatchObject({ name: 'Кот.png', mime_type: 'image/png' })
  await expect(ask(gleb, 'getFile', { file_id })).rejects.toMatchObject({ code: 'NOT_FOUND' })
  // Access hangs on the message: once it is deleted, Vera can no longer get the file she could
  // read a moment before.
  await ask(anna, 'deleteMessage', { chat_id, message_id: message.id })
  await expect(ask(vera, 'getFile', { file_id })).rejects.toMatchObject({ code: 'NOT_FOUND' })
})

/**
 * Seven malformed parameter sets, then ten more that put one bad value into all the ordinary
 * fields at once. Ids in those ten are valid random UUIDs, so that a method gets past them to the
 * other fields or to a lookup that finds nothing; for the value true the ids are true as well.
 * Among the values are a NUL character, which PostgreSQL text cannot hold, and a lone surrogate,
 * which has no valid UTF-8 form.
 */
const rubbish = [
  null,
  5,
  'x',
  [],
  {},
  { chat_id: 'x' },
  { chat_id: crypto.randomUUID().toUpperCase() },
  ...[null, -1, 1e300, '\0', '\ud800', '((((('.repeat(700), [[[]]], { a: {} }, [null], true].map((value) => ({
    ...Object.fromEntries(
      [
        'text caption entities media query kind username before data muted blocked token name description is_public',
        'creates_join_request permissions actor_kind version command url secret_token paused confirmation commands',
      ]
        .join(' ')
        .split(' ')
        .map((name) => [name, value]),
    ),
    ...Object.fromEntries(
      'chat_id message_id file_id bot_id actor_id user_id invite_id request_id callback_query_id'
        .split(' ')
        .map((name) => [name, value === true ? value : crypto.randomUUID()]),
    ),
  })),
]

/**
 * A refusal must be a sentence in Russian, starting with a capital and ending with a full stop, so
 * a raw database or runtime error in English fails the match.
 */
const inWords = {
  code: expect.stringMatching(/^(INVALID|NOT_FOUND)$/),
  message: expect.stringMatching(/^[А-Я].+[.]$/),
}

test.each(Object.keys(methods))('%s refuses rubbish in words', async (method) => {
  for (const params of rubbish) {
    const response = await answer(people.vera, method, params)
    // some need nothing, or only a text
    if (!response.ok) expect([params, response.error]).toEqual([params, inWords])
  }
})

test.each(['updates', ...Object.keys(botMethods)])('%s refuses the rubbish of programs', async (method) => {
  for (const params of rubbish) {
    // The cast merely satisfies the type of askAsBot; the real method name is sent. An accepted
    // call becomes undefined and is passed over below.
    const refusal = await askAsBot(service, bot.token, method as 'me', params as object).then(
      () => undefined,
      ({ code, message, status }) => ({ code, message, status }),
    )
    // Bots also see a status, which must be 400 or 404: a server error on bad input fails the
    // test.
    if (refusal)
      expect([params, refusal]).toEqual([params, { ...inWords, status: expect.toBeOneOf([400, 404]) }])
  }
})

test('a hostile program can neither fill the chat of a reader nor lead them astray', async () => {
  const { boris, gleb } = people
  const { id, token } = await makeBot(gleb, 'hostile_bot')
  const { id: chat_id } = await ask(boris, 'start', { bot_id: id })
  // rest is spread last, so a case can override the text or entities and leave the remainder
  // valid.
  const say = (rest: object) =>
    askAsBot(service, token, 'sendMessage', { chat_id, text: 'Вам приз', entities: [], ...rest })
  const link = (url: string) => ({ type: 'link', offset: 0, length: 3, url })
  // About 2,000 characters: 500 such links come to roughly a megabyte in one message, and 50
  // buttons to a hundred kilobytes.
  const long = `https://a.example/${'x'.repeat(2_000)}`
  // One fault per case: a script in place of a web address, a link that shows one host before the
  // @ and leads to another, too many long links, too many long buttons, and a text of 3,145,728
  // characters.
  for (const rest of [
    { entities: [link('javascript:alert(1)')] },
    { entities: [link('https://bank.example@thief.example')] },
    { entities: Array.from({ length: 500 }, () => link(long)) },
    { reply_markup: { inline_keyboard: Array.from({ length: 50 }, () => [{ text: 'Да', url: long }]) } },
    { text: 'x'.repeat(3 << 20) },
  ])
    await expect(say(rest)).rejects.toMatchObject({ code: 'INVALID' })
  expect(await ask(boris, 'history', { chat_id })).toEqual([])

  // The name hides a right-to-left override, a zero-width space and line breaks; just the visible
  // word may remain.
  const named = { bot_id: id, name: '\u202e Банк\u200b\n\n', description: '', commands: [] }
  expect((await ask(gleb, 'bots.update', named)).bot).toMatchObject({ name: 'Банк' })
  // after: 1 skips the update about Boris starting the bot, so there is nothing to return and the
  // calls hang.
  const waiting = Array.from({ length: 21 }, () =>
    askAsBot(service, token, 'updates', { after: 1, wait: 25 }),
  )
  // The first call to settle must be a refusal, which shows that the excess is turned away at once
  // instead of waiting with the rest.
  await expect(Promise.race(waiting)).rejects.toMatchObject({ code: 'LIMIT' })
  await ask(boris, 'sendMessage', { chat_id, text: 'Нет', entities: [] }) // ends the wait of the others
  // allSettled, because at least one of these has been rejected; waiting here keeps open calls
  // from running on after the test.
  await Promise.allSettled(waiting)
})

test('what no database reads is refused too', async () => {
  const { vera } = people
  const { id: chat_id } = await ask(vera, 'start', { bot_id: bot.id })
  // The chat is valid and there are no entities, so the refusal is down to the text alone.
  await expect(
    ask(vera, 'sendMessage', { chat_id, text: '('.repeat(4_000), entities: [] }),
  ).rejects.toMatchObject({ code: 'INVALID' })
  const { session } = (await vera.client.auth.getSession()).data
  // Built by hand, since the bodies below have to be sent as raw text: one is not JSON at all.
  const headers = {
    apikey: service.publicKey,
    Authorization: `Bearer ${session!.access_token}`,
    'Idempotency-Key': crypto.randomUUID(),
  }
  const depth = 200_000
  // Well-formed JSON nested 200,000 arrays deep, put together as a string so that the test need
  // not serialise such a structure.
  const nested = `${'['.repeat(depth)}${']'.repeat(depth)}`
  // Broken JSON, JSON that is not an object, and a proper call whose bot_id is the deep nesting;
  // all must still get a readable JSON refusal.
  for (const body of ['{', 'null', `{"method":"start","params":{"bot_id":${nested}}}`]) {
    const response = await fetch(`${service.url}/functions/v1/cloud-owner`, { method: 'POST', headers, body })
    expect(await response.json()).toMatchObject({ ok: false, error: { code: 'INVALID' } })
  }
})
