import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Service, startService } from '../index.ts'
import { aiRoom } from './aiRoom.ts'
import { connect, type Person, register } from './person.ts'

// Who may do what with the services of a project: its owner; a member of a room that uses them; a member of the same
// room, to which a service wasn't given; a stranger; and nobody at all.

let service: Service
const people = {} as Record<'owner' | 'member' | 'stranger', Person>
const places = {} as Record<'room' | 'project' | 'given' | 'kept', string>

beforeAll(async () => {
  process.env['TALVEK_LOCAL_ADDRESSES'] = '1'
  service = await startService()
  for (const name of ['owner', 'member', 'stranger'] as const) people[name] = await register(service, name)
  const { room, project, grant } = await aiRoom(service, people.owner, [people.member])
  const [given, kept] = await service.query<{ id: string }>(
    `insert into ai_project_connections (project_id, connection_type, display_name, status, settings)
    select $1, 'ssh-server', name, 'connected', '{"host": "127.0.0.1", "port": "1"}'
    from unnest(array['a', 'b']) name returning id`,
    [project],
  )
  await grant(given.id)
  Object.assign(places, { room, project, given: given.id, kept: kept.id })
})
afterAll(() => service.close())

type Who = keyof typeof people | 'nobody'
type Case = [name: string, body: (at: typeof places) => object, allowed: Who[]]

const inProject = ({ project }: typeof places) => ({ projectId: project })

test.each<Case>([
  ['server-terminal', (at) => ({ action: 'list', ...inProject(at) }), ['owner']],
  ['server-terminal', (at) => ({ action: 'prepare', command: 'ls', connectionId: at.given }), ['owner']],
  [
    'server-terminal',
    (at) => ({ action: 'prepare', command: 'ls', connectionId: at.given, conversationId: at.room }),
    ['owner', 'member'],
  ],
  [
    'server-terminal',
    (at) => ({ action: 'prepare', command: 'ls', connectionId: at.kept, conversationId: at.room }),
    [],
  ],
  ['server-terminal', (at) => ({ action: 'delete', connectionId: at.given }), ['owner']],
])('%s %s is for %j alone', async (name, body, allowed) => {
  const outcomes: string[] = []
  for (const who of ['nobody', 'stranger', 'member', 'owner'] as const) {
    const { client } = who === 'nobody' ? { client: connect(service) } : people[who]
    const { data, response } = await client.functions.invoke<{ error?: string }>(name, { body: body(places) })
    if (who === 'nobody') expect(response?.status).toBe(401)
    if (response?.ok && !data?.error) outcomes.push(who)
  }
  expect(outcomes.toSorted()).toEqual(allowed.toSorted())
})
