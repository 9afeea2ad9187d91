/*
 * Makes changes as a given person, then reads the feed with take() and checks which people it
 * names for which rows. One world is opened for the file and filled again before each test, since
 * the tests alter it in place. The first test compares realtime.readers() with what people can
 * really select; the cases after it fix the exact changes and their order. The rest cover a table
 * without a description, the columns carried along and the notification at commit.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { Row } from '../index.ts'
import { call, deviceOf, direct, group, id, openWorld, people, type Person, said, saying } from './world.ts'

let world: Awaited<ReturnType<typeof openWorld>>
beforeAll(async () => {
  world = await openWorld()
})
beforeEach(() => world.populate())
afterAll(() => world.close())

const everybody = Object.keys(people) as Person[]
/**
 * Gives names in the order of people, whatever order the ids came in, so lists compare without
 * sorting. An id that is not in people is dropped without a word.
 */
const named = (ids: string[]) => everybody.filter((person) => ids.includes(people[person]))

type Change = {
  table: string
  type: string
  record: Row
  old_record: Row
  columns: Row[]
  readers: string[]
  owner: string
}
/**
 * Taking empties the feed: a second call right after gives [], so keep the result if it is needed
 * twice.
 */
const take = () => world.query<Change>('select * from realtime.take_changes()')

test('a change reaches exactly those who may read its row', async () => {
  // Builds an expression for the primary key of each published table: columns a and b become
  // a::text || b::text, one string to use as a map key. Both queries in the loop use the same
  // text, so the order of the columns does not matter.
  const tables = await world.query<{ name: string; key: string }>(`
    select r.relname as name, string_agg(format('%I::text', a.attname), ' || ') as key
    from pg_get_publication_tables('supabase_realtime') p join pg_class r on r.oid = p.relid
    join pg_index i on i.indrelid = r.oid and i.indisprimary
    join pg_attribute a on a.attrelid = r.oid and a.attnum = any (i.indkey) group by 1`)
  expect(tables.length).toBeGreaterThan(12)

  for (const { name, key } of tables) {
    const rows = await world.query<{ key: string; readers: string[] }>(
      `select ${key} as key, realtime.readers('${name}', to_jsonb(t)) as readers from ${name} t order by 1`,
    )
    // On an empty table two empty maps would be equal and prove nothing, so a newly published
    // table needs a row from populate().
    expect(rows.length, name).toBeGreaterThan(0)
    // Each row starts with an empty list, so that one nobody can select is compared too. People
    // are added in the same order that named() gives.
    const visible = new Map<string, Person[]>(rows.map((row) => [row.key, []]))
    for (const person of everybody) {
      const seen = await world.as<{ key: string }>(person, `select ${key} as key from ${name}`)
      for (const row of seen) visible.get(row.key)!.push(person)
    }
    const told = new Map(rows.map((row) => [row.key, named(row.readers)]))
    expect({ name, told }).toEqual({ name, told: visible })
  }
})

// The order of heard counts. A change with no readers is in the feed but told to nobody; an empty
// heard, as for the heartbeat, means that the feed gets no entry at all.
test.each<[what: string, who: Person, sql: string, heard: [change: string, readers: Person[]][]]>([
  [
    'a message',
    'anna',
    saying(id(30), group, 'anna'),
    [
      ['UPDATE conversations', ['anna', 'boris', 'vera']],
      ['INSERT messages', ['anna', 'boris', 'vera']],
    ],
  ],
  [
    'a deleted message, with its reaction, from before Vera came',
    'anna',
    `delete from messages where id in ('${said.anna}', '${said.beforeVera}')`,
    [
      ['DELETE messages', ['anna', 'boris']],
      ['DELETE messages', ['anna', 'boris']],
    ],
  ],
  [
    'a reaction taken back',
    'boris',
    'delete from message_reactions',
    [['DELETE message_reactions', ['anna', 'boris']]],
  ],
  [
    'a deleted chat, once',
    'anna',
    `delete from conversations where id = '${group}'`,
    [['DELETE conversations', ['anna', 'boris', 'vera']]],
  ],
  [
    'a removed member, who hears of it too, but of no task that ends with it',
    'anna',
    `select remove_group_member('${group}', '${people.vera}')`,
    [
      ['INSERT ai_brain_task_events', []],
      ['UPDATE conversation_members', ['anna', 'boris', 'vera']],
      ['UPDATE audio_call_participants', ['anna', 'boris', 'vera']],
    ],
  ],
  [
    'a new group, without a word to each about every other',
    'dina',
    `select create_group('{${people.anna}}', 't', 'n', 'a')`,
    [
      ['INSERT conversations', ['anna', 'dina']],
      ['INSERT conversation_members', ['dina']],
      ['INSERT conversation_members', ['anna']],
    ],
  ],
  ['a heartbeat', 'dina', `update devices set last_seen_at = now() where id = '${deviceOf('dina')}'`, []],
  [
    'a computer signed out',
    'dina',
    `update devices set signed_out_at = now() where id = '${deviceOf('dina')}'`,
    [['UPDATE devices', ['dina']]],
  ],
  [
    'a new retention, without a word for each message',
    'anna',
    `select set_conversation_retention('${direct}', 5)`,
    [['UPDATE conversations', ['anna', 'boris']]],
  ],
  [
    'a refused call',
    'boris',
    `select answer_audio_call('${call}', false)`,
    [['UPDATE audio_call_participants', ['anna', 'boris', 'vera']]],
  ],
])('tells of %s', async (_what, who, sql, heard) => {
  await world.as(who, sql)
  const changes = await take()
  expect(changes.map(({ type, table, readers }) => [`${type} ${table}`, named(readers)])).toEqual(heard)
  expect(await take()).toEqual([])
})

test('a published table that nobody described yet holds up no other', async () => {
  // The undescribed change goes in first, so the message after it shows that the feed carries on
  // past it.
  await world.query(`
    insert into realtime.columns values ('news', '[]') on conflict do nothing;
    insert into realtime.changes ("table", type, record) values ('news', 'INSERT', '{"id": 1}')`)
  await world.as('anna', saying(id(30), direct, 'anna'))
  expect((await take()).map(({ table, readers }) => [table, named(readers)])).toEqual([
    ['news', []],
    ['conversations', ['anna', 'boris']],
    ['messages', ['anna', 'boris']],
  ])
})

test('a deletion names the key alone, and nothing carries hidden columns', async () => {
  await world.as('anna', `update conversations set avatar_path = null where id = '${group}'`)
  await world.as('anna', `delete from messages where id = '${said.anna}'`)
  await world.as('dina', `update devices set name = 'Ноутбук' where id = '${deviceOf('dina')}'`)
  // Relies on each of the three statements making exactly one change, in this order.
  const [chat, message, device] = await take()
  expect(chat.old_record).toEqual({ id: group })
  expect(new Set(Object.keys(chat.record))).toEqual(new Set(chat.columns.map(({ name }) => name)))
  expect(chat.record).not.toHaveProperty('direct_key')
  expect(message).toMatchObject({ record: null, old_record: { id: said.anna } })
  expect(device.old_record).toMatchObject({ name: 'Компьютер', user_id: people.dina })
  expect(device.record).not.toHaveProperty('session_id')
  expect(device.owner).toBe(people.dina)
})

test('changes are announced when they are committed', async () => {
  const { query, listen, transaction } = world.database
  const heard: string[] = []
  const stop = await listen('realtime_changes', () => heard.push('change'))
  // One message makes two changes, yet one notification is heard: PostgreSQL delivers identical
  // ones from a transaction once, at its commit. The inner query is the transaction's own; the
  // outer one makes a further round trip, so that the notification can arrive before the check.
  await transaction((query) => query(saying(id(30), group, 'anna'))).then(() => query('select 1'))
  expect(heard).toEqual(['change'])
  await stop()
})
