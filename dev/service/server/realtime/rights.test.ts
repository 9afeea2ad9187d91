/*
 * Checks the rights of a listener against a real database, since the answers come from its SQL
 * functions and tables.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Database, openDatabase } from '../../database/index.ts'
import { createRights } from './rights.ts'

let database: Database
beforeAll(async () => {
  database = await openDatabase({})
})
afterAll(() => database.close())

test('a session that has ended hears nothing, and its end stops nobody else', async () => {
  const rights = createRights(database)
  const [user, session, chat] = [crypto.randomUUID(), crypto.randomUUID(), crypto.randomUUID()]
  const caller = { role: 'authenticated', claims: JSON.stringify({ sub: user }), user, session } as const
  // Neither user nor session exists yet. The answer must be a plain no, not an error.
  expect(await rights.onTopic(caller, `realtime:activity:${chat}:${user}`)).toEqual({
    hears: false,
    speaks: false,
  })

  await database.query('insert into auth.users (id, is_anonymous) values ($1, true)', [user])
  const [alive] = await database.query<{ id: string }>(
    'insert into auth.sessions (user_id) values ($1) returning id',
    [user],
  )
  // Same caller, two sessions: the stored one is alive, while the random one has no row and
  // therefore counts as ended.
  expect(await rights.hasEnded({ ...caller, session: alive.id })).toBe(false)
  expect(await rights.hasEnded(caller)).toBe(true)
})
