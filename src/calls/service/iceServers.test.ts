/*
 * Checks how long a list of relays is kept and what stands in for it when none is lent. A
 * hand-moved clock and a queue of prepared replies replace time and service, so both sides of each
 * limit can be tried to the millisecond.
 */
import type { SupabaseClient } from '@supabase/supabase-js'
import { expect, test } from 'vitest'

import { createIceServers } from './iceServers.ts'

const lent = [{ urls: ['turn:relay'], username: 'anna', credential: 'secret' }]

function setUp(stunUrls: string[], answers: unknown[]) {
  let time = 0
  let asked = 0
  const invoke = async () => {
    asked += 1
    // Replies are used up in order; an Error among them is thrown as a failed request.
    const data = answers.shift()
    if (data instanceof Error) throw data
    return { data }
  }
  const get = createIceServers({
    client: { functions: { invoke } } as unknown as SupabaseClient,
    stunUrls,
    now: () => time,
  })
  return { get, asked: () => asked, pass: (ms: number) => void (time += ms) }
}

test('borrowed relays are kept for 45 minutes, and asked for once however many want them', async () => {
  const ice = setUp([], [{ iceServers: lent }, { iceServers: lent }])
  // The second call comes before the first is answered and shares its request.
  expect(await Promise.all([ice.get(), ice.get()])).toEqual([lent, lent])
  ice.pass(45 * 60_000 - 1)
  await ice.get()
  expect(ice.asked()).toBe(1)
  // Now the clock equals the end of the term, which already counts as over.
  ice.pass(1)
  await ice.get()
  expect(ice.asked()).toBe(2)
})

test.each([
  ['an empty list', { iceServers: [] }],
  ['nothing readable', 'a page of a proxy'],
  ['a failure', new Error('offline')],
])(
  'after %s the built-in servers do, and the service is asked again after half a minute',
  async (_, reply) => {
    const ice = setUp(['stun:a', 'stun:b'], [reply, { iceServers: lent }])
    expect(await ice.get()).toEqual([{ urls: ['stun:a', 'stun:b'] }])
    ice.pass(29_999)
    expect(await ice.get()).toEqual([{ urls: ['stun:a', 'stun:b'] }])
    // At exactly 30 seconds the second reply is fetched, and the relays replace the fallback.
    ice.pass(1)
    expect(await ice.get()).toEqual(lent)
  },
)

test('without built-in servers the list is empty: an entry without addresses would fail every call', async () => {
  expect(await setUp([], [{ iceServers: [] }]).get()).toEqual([])
})
