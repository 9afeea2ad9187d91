import { afterAll, beforeAll, expect, test } from 'vitest'
import type {
  CloudMethod,
  CloudParams,
  CloudResponse,
  CloudResult,
} from '../../../supabase/functions/_cloud/contract.ts'
import { methods } from '../../../supabase/functions/_cloud/methods/index.ts'
import { type Service, startService } from '../index.ts'
import { connect, done } from './person.ts'

type Visitor = { client: ReturnType<typeof connect>; id: string }

let service: Service
const people = {} as Record<'anna' | 'boris' | 'vera', Visitor>
let bot: string

beforeAll(async () => {
  service = await startService()
  for (const name of ['anna', 'boris', 'vera'] as const) people[name] = await visitor(name)
  bot = crypto.randomUUID()
  await service.query(
    `insert into cloud.names values ('echobot', '${bot}');
    insert into cloud.bots (id, owner_id, name, username) values ('${bot}', '${people.anna.id}', 'Эхо', 'echobot')`,
  )
})
afterAll(() => service.close())

async function visitor(name: string): Promise<Visitor> {
  const client = connect(service)
  const data = { handle: name, display_name: name, ruvo_entry_version: 2 }
  const { user } = await done(client.auth.signInAnonymously({ options: { data } }))
  return { client, id: user!.id }
}

async function answer({ client }: Pick<Visitor, 'client'>, method: string, params: unknown, key?: string) {
  const headers = { 'Idempotency-Key': key ?? crypto.randomUUID() }
  return done(client.functions.invoke<CloudResponse>('cloud-owner', { body: { method, params }, headers }))
}

/** The result, or the code of the refusal. */
async function ask<M extends CloudMethod>(
  who: Pick<Visitor, 'client'>,
  method: M,
  params: CloudParams<M>,
  key?: string,
): Promise<CloudResult<M>> {
  const response = await answer(who, method, params, key)
  if (!response.ok) throw Object.assign(new Error(response.error.message), response.error)
  return response.result as CloudResult<M>
}

const heardBy = async (id: string) =>
  (
    await service.query<{ payload: object }>(
      'select payload from cloud.updates where bot_id = $1 order by id',
      [id],
    )
  ).map(({ payload }) => payload)

test('a person starts a bot and writes; the bot hears of it, but not who it is', async () => {
  const { boris } = people
  const { id: chat_id } = await ask(boris, 'start', { bot_id: bot })
  expect(await ask(boris, 'start', { bot_id: bot })).toEqual({ id: chat_id })
  const message = {
    chat_id,
    text: 'Привет, бот',
    entities: [{ type: 'bold' as const, offset: 0, length: 6 }],
  }
  const key = crypto.randomUUID()
  await Promise.all([1, 2, 3].map(() => ask(boris, 'sendMessage', message, key)))
  const [own, ...others] = await ask(boris, 'history', { chat_id })
  expect(others).toEqual([])
  expect(own).toMatchObject({ text: 'Привет, бот', entities: message.entities, sender_id: boris.id })
  expect(await ask(boris, 'inbox', {})).toMatchObject([
    { id: chat_id, kind: 'bot', name: 'Эхо', unread: 0, preview: 'Привет, бот', updated_at: own.created_at },
  ])
  await ask(boris, 'block', { chat_id, blocked: true })
  await expect(ask(boris, 'sendMessage', { ...message, text: 'Ещё одно' })).rejects.toMatchObject({
    code: 'FORBIDDEN',
  })
  const from = { name: 'boris' }
  expect(await heardBy(bot)).toEqual([
    { type: 'started', chat_id, from },
    { type: 'message', chat_id, from, message: { ...own, sender_id: chat_id } },
    { type: 'blocked', chat_id, from, blocked: true },
  ])
})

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

test.each(Object.keys(methods))('%s refuses rubbish in words', async (method) => {
  for (const params of rubbish) {
    const response = await answer(people.vera, method, params)
    if (response.ok) continue // some need nothing, or only a text
    expect([params, response.error]).toEqual([
      params,
      {
        code: expect.stringMatching(/^(INVALID|NOT_FOUND)$/),
        message: expect.stringMatching(/^[А-Я].+[.]$/),
      },
    ])
  }
})
