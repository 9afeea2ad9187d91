/*
 * Checks when loading the list must fail rather than give fewer chats. The fake client decides
 * what a first and a second read of the memberships say and whose id the session carries.
 */
import type { SupabaseClient } from '@supabase/supabase-js'
import { expect, test } from 'vitest'

import { createConversationList } from './conversationList.ts'

const ME = 'me'
const row = (id: string) => ({ id, kind: 'group', updated_at: '2026-01-01T00:00:00+00:00' })
const member = (conversation_id: string) => ({ conversation_id, user_id: ME, role: 'member' })

/** A service that answers each table with the next of the prepared rows; the last ones stay. */
function createClient(tables: Record<string, unknown[][]>, signedIn = ME) {
  const from = (table: string) => {
    const answers = tables[table] ?? [[]]
    const data = answers.length > 1 ? answers.shift() : answers[0]
    const query: object = new Proxy(
      {},
      {
        // Each builder method gives the same proxy back, so a chain may have any length, and
        // `throwOnError` ends it with the rows. `then` has to be undefined, or `await` would take
        // the query for a promise.
        get: (_, name) => (name === 'then' ? undefined : () => (name === 'throwOnError' ? { data } : query)),
      },
    )
    return query
  }
  const auth = { getSession: async () => ({ data: { session: { user: { id: signedIn } } } }) }
  return { from, auth } as unknown as SupabaseClient
}

const load = (client: SupabaseClient) =>
  createConversationList({
    client,
    userId: ME,
    keyOf: async () => null,
    keyOfUnfinished: async () => null,
    avatarUrls: async () => new Map(),
    now: Date.now,
  }).loadEncryptedConversations(() => {})

test('a list that is shorter than it should be is no list', async () => {
  const conversations = [[row('a')]]
  const both = [member('a'), member('b')]
  // Both reads still name "b", which has no row, so the load rejects.
  await expect(load(createClient({ conversation_members: [both], conversations }))).rejects.toThrow(
    'Не удалось',
  )
  // Deleted between the two reads: that is how it is now.
  const list = await load(createClient({ conversation_members: [both, [member('a')]], conversations }))
  expect(list.map(({ id }) => id)).toEqual(['a'])
})

test('"in no chat" is believed only from a living session', async () => {
  // No memberships lead to the session check: another person's id fails it, one's own lets the
  // empty list through.
  await expect(load(createClient({}, 'somebody else'))).rejects.toThrow()
  expect(await load(createClient({}))).toEqual([])
})
