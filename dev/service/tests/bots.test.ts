/*
 * Tries the cloud for bots from both sides: people who make and use bots, and programs that act
 * with a bot's token. One service and two visitors, anna and boris, serve the whole file. Bots
 * stay between tests, so each test makes its own under a new username, and lists that grow are
 * searched by id.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { BotMethods, CloudResponse } from '../../../supabase/functions/_cloud/contract.ts'
import { type Service, startService } from '../index.ts'
import { ask, askAsBot, makeBot, type Visitor, visitor } from './cloudPeople.ts'

let service: Service
let anna: Visitor
let boris: Visitor

beforeAll(async () => {
  service = await startService()
  ;[anna, boris] = await Promise.all([visitor(service, 'anna'), visitor(service, 'boris')])
})
afterAll(() => service.close())

const updates = (token: string, params: BotMethods['updates']['params']) =>
  askAsBot(service, token, 'updates', params)
/**
 * Compares the code of a refusal alone, so its wording may change freely.
 */
const code = (code: string) => expect.objectContaining({ code })

test('a bot is made once, whatever the network loses, and its token is shown once', async () => {
  await ask(anna, 'master.action', { command: '/newbot' })
  // Each accepted step raises the version by one: the name is sent with `version`, the username
  // with `version + 1`, and the confirmation with `version + 2`. A step sent with an older number
  // is refused as stale.
  const { version } = await ask(anna, 'master.get', {})
  await ask(anna, 'master.action', { text: ' Магазин ', version })
  // another window still shows the first question
  await expect(ask(anna, 'master.action', { text: 'Лавка', version })).rejects.toEqual(code('STALE'))
  await ask(anna, 'master.action', { text: 'Shop_Bot', version: version + 1 })
  // The name has lost its spaces at both ends, and the username its capitals.
  expect(await ask(anna, 'master.get', {})).toEqual({
    step: 'confirm',
    version: version + 2,
    draft: { name: 'Магазин', username: 'shop_bot' },
  })

  const confirm = { command: 'confirm' as const, version: version + 2 }
  const key = crypto.randomUUID()
  // Three presses at once share one idempotency key, like repeats over a bad network. They make
  // one bot; one answer carries the token, and the other two just say that it was issued.
  const pressed = await Promise.all([1, 2, 3].map(() => ask(anna, 'master.action', confirm, key)))
  const tokens = pressed.flatMap(({ token }) => token ?? [])
  expect(tokens).toHaveLength(1)
  expect(pressed.filter((answer) => answer.token_issued)).toHaveLength(2)
  expect(await ask(anna, 'bots.list', {})).toEqual([
    expect.objectContaining({ name: 'Магазин', username: 'shop_bot', delivery_mode: 'polling' }),
  ])
  // nor does the database know it
  const kept = await service.query(
    'select (select jsonb_agg(b) from cloud.bots b) as bots, (select jsonb_agg(i) from cloud.idempotency i) as answers',
  )
  // Looks through the bots and the stored answers as text, so the token would be found in whatever
  // column it sat.
  expect(JSON.stringify(kept)).not.toContain(tokens[0])

  await ask(boris, 'master.action', { command: '/newbot' })
  // Boris has a dialogue of his own: his versions don't depend on anna's.
  await ask(boris, 'master.action', { text: 'Чужой', version: 2 })
  await expect(ask(boris, 'master.action', { text: 'shop_bot', version: 3 })).rejects.toEqual(
    code('NAME_TAKEN'),
  )
})

test('a waiting program hears at once, again until it confirms, and nothing after its token was replaced', async () => {
  const { id: bot_id, token } = await makeBot(anna, 'waiting_bot')
  // Deliberately not awaited: the request has to be waiting already when boris starts the bot, and
  // that event must end the wait.
  const waiting = updates(token, { wait: 20 })
  const { id: chat_id } = await ask(boris, 'start', { bot_id })
  expect(await waiting).toEqual([{ id: 1, type: 'started', chat_id, from: { name: 'boris' } }])

  for (const text of ['Раз', 'Два']) await ask(boris, 'sendMessage', { chat_id, text, entities: [] })
  const numbers = async (params: object) => (await updates(token, params)).map(({ id }) => id)
  expect(await numbers({})).toEqual([1, 2, 3])
  // `after` confirms what came up to it. The event 1 is dropped for good, while 2, handed out here
  // but not confirmed, comes again in the next call together with 3.
  expect(await numbers({ after: 1, limit: 1 })).toEqual([2])
  expect(await numbers({})).toEqual([2, 3])

  const old = updates(token, { after: 3, wait: 20 })
  // A round trip gives the waiting request above time to reach the service before its token is
  // replaced.
  await numbers({ after: 3 })
  const { token: fresh } = await ask(anna, 'bots.rotateToken', { bot_id })
  // Replacing the token ends a wait that had begun with the old one, instead of letting it run on.
  await expect(old).rejects.toEqual(code('UNAUTHORIZED'))
  await ask(boris, 'sendMessage', { chat_id, text: 'Три', entities: [] })
  // The count goes on under the new token: the three events before make this one number 4.
  expect(await updates(fresh!, {})).toMatchObject([{ id: 4, message: { text: 'Три' } }])
  const [bot] = (await ask(anna, 'bots.list', {})).filter(({ id }) => id === bot_id)
  expect(Date.parse(bot.last_delivery_at!)).toBeGreaterThan(Date.now() - 60_000)
})

test('a press of a button reaches the program, and its answer the person', async () => {
  const { id: bot_id, token } = await makeBot(anna, 'button_bot')
  const { id: chat_id } = await ask(boris, 'start', { bot_id })
  const say = <M extends keyof BotMethods>(method: M, params: BotMethods[M]['params']) =>
    askAsBot(service, token, method, params)
  const reply_markup = { inline_keyboard: [[{ text: 'Который час?', callback_data: 'time' }]] }
  await say('activity', { chat_id, kind: 'typing' })
  expect(await ask(boris, 'getChat', { chat_id })).toMatchObject({ activity: 'typing' })
  const { message_id } = await say('sendMessage', { chat_id, text: 'Спросите', entities: [], reply_markup })
  const press = await ask(boris, 'callback', { chat_id, message_id, data: 'time' })
  // The first update is the start of the chat, so the press is the second.
  const [, update] = await updates(token, {})
  expect(update).toMatchObject({ type: 'callback', message_id, data: 'time', ...press })
  // Before the program answers, the result is already there but holds no text.
  expect(await ask(boris, 'callback.result', { chat_id, ...press })).toEqual({ show_alert: false })
  await say('callback.answer', { ...press, text: 'Полдень', show_alert: true })
  expect(await ask(boris, 'callback.result', { chat_id, ...press })).toEqual({
    text: 'Полдень',
    show_alert: true,
  })

  const stranger = await makeBot(boris, 'stranger_bot')
  // The press is real, but it belongs to another bot, so a valid token of a different bot can't
  // answer it.
  await expect(
    askAsBot(service, stranger.token, 'callback.answer', { ...press, text: 'Ночь' }),
  ).rejects.toEqual(code('INVALID'))
  await ask(anna, 'bots.pause', { bot_id, paused: true })
  await expect(say('sendMessage', { chat_id, text: 'Тихо', entities: [] })).rejects.toEqual(code('FORBIDDEN'))
})

test('a file arrives whole for those who may see it, and is swept away when nobody uses it', async () => {
  // 9 MiB in a pattern that repeats after 251 bytes. As 251 is no divisor of a power of two,
  // pieces of such a size that got swapped or repeated would break the comparison.
  const bytes = new Uint8Array(9 << 20).map((_, at) => at % 251)
  const upload = async (authorization: string, path = 'owner') => {
    const body = new FormData()
    body.append('file', new Blob([bytes], { type: 'image/png' }), 'Кот "Барсик".png')
    const headers = { Authorization: authorization }
    const response = await fetch(`${service.url}/v1/${path}/uploadFile`, { method: 'POST', headers, body })
    return (await response.json()) as CloudResponse & {
      ok: true
      result: { file_id: string; download_url: string }
    }
  }
  const { result: file } = await upload(anna.authorization)
  expect(file).toMatchObject({ name: 'Кот "Барсик".png', mime_type: 'image/png' })
  const get = async (who: Visitor, Range = '') => {
    const response = await fetch(file.download_url, { headers: { Authorization: who.authorization, Range } })
    return { status: response.status, bytes: Buffer.from(await response.arrayBuffer()) }
  }
  expect((await get(anna)).bytes.equals(bytes)).toBe(true)
  const border = 4 << 20
  // The end of a byte range is included and that of `slice` is not: from 4194302 to 4194305 are
  // four bytes, two on each side of the 4 MiB mark.
  expect(await get(anna, `bytes=${border - 2}-${border + 1}`)).toEqual({
    status: 206,
    bytes: Buffer.from(bytes.slice(border - 2, border + 2)),
  })
  // Boris may not see the file yet, and the answer is the same 404 as for something that doesn't
  // exist.
  expect((await get(boris)).status).toBe(404)
  expect(await upload('Bearer x')).toMatchObject({ ok: false, error: { code: 'UNAUTHORIZED' } })

  const { id: bot_id, token } = await makeBot(anna, 'picture_bot')
  // As a bot's avatar the file becomes visible to others, and it now counts as used.
  await ask(anna, 'bots.update', { bot_id, avatar_file_id: file.file_id })
  expect((await get(boris)).status).toBe(200)
  // The bot uploads a file that nothing refers to, so the sweep below has something to take.
  const { result: forgotten } = await upload(`Bearer ${token}`, 'bot')
  // Ages the rows by two days so that the sweep treats them as old without any waiting.
  for (const table of ['files', 'idempotency', 'callbacks'])
    await service.query(`update cloud.${table} set created_at = now() - interval '2 days'`)
  expect(await service.query('select cloud.sweep()')).toHaveLength(1)
  // Both files are equally old, so what saves the first is its use as an avatar.
  expect(
    await service.query('select id from cloud.files where id = any ($1)', [
      [file.file_id, forgotten.file_id],
    ]),
  ).toEqual([{ id: file.file_id }])
  // A select without columns still returns a row for each record, so the length tells whether both
  // tables are empty.
  expect(
    await service.query('select from cloud.idempotency union all select from cloud.callbacks'),
  ).toHaveLength(0)
})
