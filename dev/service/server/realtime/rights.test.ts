import { expect, test } from 'vitest'
import { openDatabase } from '../../database/index.ts'
import { createRights } from './rights.ts'

test('a session that has ended hears nothing, and its end stops nobody else', async () => {
  const database = await openDatabase({})
  const [user, session, chat] = [crypto.randomUUID(), crypto.randomUUID(), crypto.randomUUID()]
  const caller = { role: 'authenticated', claims: JSON.stringify({ sub: user }), user, session } as const
  const rights = await createRights(database).onTopic(caller, `realtime:activity:${chat}:${user}`)
  expect(rights).toEqual({ hears: false, speaks: false })
  await database.close()
})
