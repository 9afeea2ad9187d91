import { readFile } from 'node:fs/promises'
import pg from 'pg'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openDatabase } from '../index.ts'
import { migrate } from '../prepare.ts'
import { startPostgres } from './postgres.ts'
import { asCaller, direct, id, openWorld, people, saying } from './world.ts'

// A real server, on which the service owns its database and nothing else.
let server: Awaited<ReturnType<typeof startPostgres>>
const url = (database: string) => server.url(database, 'service', 'secret')

beforeAll(async () => {
  server = await startPostgres()
  const admin = server.admin()
  await admin.connect()
  await admin.query(`create role service login createrole password 'secret'`)
  for (const name of ['plain', 'talvek']) {
    await admin.query(
      `create database ${name} owner service template template0 encoding 'UTF8' locale 'C.UTF-8'`,
    )
  }
  await admin.query('create database deaf owner service')
  await admin.end()
})
afterAll(() => server.stop())

test('the migrations need no more than a hosted project has', async () => {
  const client = new pg.Client(url('plain'))
  await client.connect()
  await client.query(await readFile(new URL('../platform.sql', import.meta.url), 'utf8'))
  await migrate(async (sql, params) => (await client.query(sql, params)).rows ?? [])
  const { rows } = await client.query(`
    select (select count(*)::int from pg_tables where schemaname = 'public' and not rowsecurity) as unguarded,
      has_function_privilege('anon', 'public.create_direct(uuid)', 'execute') as open_function,
      has_table_privilege('anon', 'public.messages', 'select') as open_table`)
  expect(rows).toEqual([{ unguarded: 0, open_function: false, open_table: false }])
  await client.end()
})

test('a database that cannot fold Russian letters is refused with the way to a right one', async () => {
  await expect(openDatabase({ url: url('deaf') })).rejects.toThrow(/create database .* locale 'C.UTF-8'/)
})

test('people who write and meet at the same moment get one chat and one order', async () => {
  const database = await openDatabase({ url: url('talvek') })
  await expect(openDatabase({ url: url('talvek') })).rejects.toThrow(`process ${process.pid} on`)
  const world = await openWorld(database)

  const meet = (who: 'anna' | 'dina', whom: string) =>
    world.as<{ conversation_id: string; created: boolean }>(who, `select * from create_direct('${whom}')`)
  const met = (await Promise.all([meet('anna', people.dina), meet('dina', people.anna)])).flat()
  expect(new Set(met.map((row) => row.conversation_id)).size).toBe(1)
  expect(met.filter((row) => row.created)).toHaveLength(1)

  // whoever reads on from the newest message seen so far misses none
  const seen: string[] = []
  let announced = 0
  const stop = await database.listen('realtime_changes', () => announced++)
  let writing = true
  const reader = (async () => {
    for (let newest = '2030-01-01'; writing || newest !== seen.at(-1);) {
      newest = seen.at(-1) ?? ''
      const after = newest ? `created_at > '${newest}'` : 'true'
      const rows = await database.query<{ created_at: string }>(
        `select created_at from messages where kind = 'audio' and ${after} order by created_at`,
      )
      seen.push(...rows.map((row) => row.created_at))
    }
  })()
  const writers = (['anna', 'boris'] as const).map(async (who, first) => {
    for (let n = 0; n < 100; n++) {
      await database.transaction(async (query) => {
        await query(asCaller(who))
        await query(saying(id(1000 + 2 * n + first), direct, who).replace("'text'", "'audio'"))
        await query(`select pg_sleep(${Math.random() / 200})`)
      })
    }
  })
  await Promise.all(writers)
  writing = false
  await reader
  expect(seen.length).toBe(200)
  expect(announced).toBeGreaterThan(0)
  await stop()
  await database.close()
}, 60_000)
