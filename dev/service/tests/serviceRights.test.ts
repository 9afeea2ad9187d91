import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Service, startService } from '../index.ts'
import { aiRoom } from './aiRoom.ts'
import { connect, type Person, refusal, register } from './person.ts'

// Who may do what with the services of a project: its owner; a member of a room that uses them; a member of the same
// room, to which a service wasn't given; a stranger; and nobody at all.

let service: Service
const people = {} as Record<'owner' | 'member' | 'stranger', Person>
const places = {} as Record<
  'room' | 'project' | 'given' | 'kept' | 'database' | 'repository' | 'errand',
  string
>

beforeAll(async () => {
  process.env['TALVEK_LOCAL_ADDRESSES'] = '1'
  service = await startService()
  for (const name of ['owner', 'member', 'stranger'] as const) people[name] = await register(service, name)
  const { room, project, grant } = await aiRoom(service, people.owner, [people.member])
  const [given, kept, database, repository] = await service.query<{ id: string }>(
    `insert into ai_project_connections (project_id, connection_type, display_name, status, settings)
    select $1, type, name, 'connected', '{"host": "127.0.0.1", "port": "1"}' from (values
      ('ssh-server', 'a'), ('ssh-server', 'b'), ('subscription-backend', 'c'), ('github-repository', 'd')) made(type, name) returning id`,
    [project],
  )
  await grant(given.id)
  await grant(database.id)
  await grant(repository.id)
  const [errand] = await service.query<{ id: string }>(
    `insert into private.ai_errands (user_id, kind, content, state) values ($1, 'command', '', 'begun') returning id`,
    [people.owner.id],
  )
  Object.assign(places, {
    room,
    project,
    given: given.id,
    kept: kept.id,
    database: database.id,
    repository: repository.id,
    errand: errand.id,
  })
})
afterAll(() => service.close())

type Who = keyof typeof people | 'nobody'
type Place = keyof typeof places
type Case = [name: string, body: Record<string, string>, allowed: Who[]]

/** Everything else that goes wrong here is no question of who asks. */
const REFUSED =
  /^(Forbidden|Вас нет|Этой комнате|Подтверждение устарело|.*(владелец|больше нет|больше не подключён))/

const connection = { projectId: 'project', connectionId: 'given' }
const command = { action: 'prepare', command: 'ls', connectionId: 'given' }
const change = { roomId: 'room', connectionId: 'repository' }
const look = { action: 'inspect', inspectionKind: 'x', roomId: 'room' }

test.each<Case>([
  ['server-terminal', { action: 'list', projectId: 'project' }, ['owner']],
  ['server-terminal', command, ['owner']],
  ['server-terminal', { ...command, conversationId: 'room' }, ['owner', 'member']],
  ['server-terminal', { ...command, connectionId: 'kept', conversationId: 'room' }, []],
  ['server-terminal', { action: 'execute', confirmationToken: 'errand' }, ['owner']],
  ['ai-developer-action', { ...change, action: 'prepare' }, ['owner', 'member']],
  ['ai-developer-action', { ...change, action: 'prepare', connectionId: 'database' }, []],
  ['ai-developer-action', { ...change, action: 'execute', draftId: 'errand' }, ['owner', 'member']],
  ['browser-action', { action: 'prepare', conversationId: 'room' }, ['owner', 'member']],
  ['ai-connection-oauth', { action: 'start', projectId: 'project' }, ['owner']],
  ['ai-connection-manage', { action: 'details', ...connection }, ['owner']],
  ['ai-connection-manage', { action: 'connect', connectionType: 'x', ...connection }, ['owner']],
  ['ai-connection-manage', { ...look, connectionId: 'database' }, ['owner', 'member']],
  ['ai-connection-manage', { ...look, connectionId: 'given' }, []],
  ['ai-connection-manage', { ...connection, action: 'disconnect', connectionId: 'database' }, ['owner']],
  ['server-terminal', { action: 'delete', connectionId: 'given' }, ['owner']],
])('%s %j is for %j alone', async (name, wish, allowed) => {
  const body = Object.fromEntries(
    Object.entries(wish).map(([key, value]) => [key, places[value as Place] ?? value]),
  )
  const outcomes: Who[] = []
  for (const who of ['stranger', 'member', 'owner'] as const) {
    const { data, response } = await people[who].client.functions.invoke<{ error?: string }>(name, { body })
    const answer = data ?? ((await response!.json()) as { error: string })
    if (!REFUSED.test(answer.error ?? '')) outcomes.push(who)
  }
  expect(outcomes.toSorted()).toEqual(allowed.toSorted())
  expect(await refusal(connect(service).functions.invoke(name, { body }))).toMatchObject({ status: 401 })
})
