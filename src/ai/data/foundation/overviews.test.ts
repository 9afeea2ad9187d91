/*
 * Checks when a room's overview comes from the cache, from a load under way or from a new load.
 * The clock and the end of each load are in the test's hands, so every overlap is played through
 * in a fixed order.
 */
import { expect, test } from 'vitest'
import type { AiRoomOverview } from '../records/index.ts'
import { createOverviews } from './overviews.ts'

/** Loads that end when the test says so; each tells which one it was. */
function createLoads() {
  const ends: (() => void)[] = []
  const load = () =>
    new Promise<AiRoomOverview>((resolve) => {
      const videoGeneratorId = String(ends.length)
      ends.push(() => resolve({ installed: [], videoGeneratorId }))
    })
  return { ends, load }
}

/**
 * The timer fires after the waiting promise callbacks, so a load that was asked for has begun and
 * its entry in `ends` exists.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

test('screens that open together share one load, and it stays fresh for a while', async () => {
  let now = 0
  const { ends, load } = createLoads()
  const overviews = createOverviews({ now: () => now })
  const both = [overviews.get('anna', 'room', load), overviews.get('anna', 'room', load)]
  await settle()
  ends[0]()
  expect(await Promise.all(both)).toMatchObject([{ videoGeneratorId: '0' }, { videoGeneratorId: '0' }])
  // One millisecond below the 15,000 for which a load counts as fresh.
  now = 14_999
  expect(await overviews.get('anna', 'room', load)).toMatchObject({ videoGeneratorId: '0' })
  now = 20_000
  expect(overviews.peek('anna', 'room')).toMatchObject({ videoGeneratorId: '0' })
  expect(overviews.peek('boris', 'room')).toBeUndefined()
  void overviews.get('anna', 'room', load)
  await settle()
  expect(ends).toHaveLength(2)
})

test('what was asked before a change never counts as the state after it', async () => {
  const { ends, load } = createLoads()
  const overviews = createOverviews()
  const before = overviews.get('anna', 'room', load)
  await settle()
  // The first finds a load that has begun and queues a new one; the second joins that, as it
  // hasn't begun.
  const forced = [1, 2].map(() => overviews.get('anna', 'room', load, true))
  ends[0]()
  await before
  await settle()
  expect(overviews.peek('anna', 'room')).toBeUndefined()
  ends[1]()
  expect(await Promise.all(forced)).toMatchObject([{ videoGeneratorId: '1' }, { videoGeneratorId: '1' }])

  const late = overviews.get('anna', 'room', load, true)
  await settle()
  // Drops the request under way too, so its result reaches the caller but not the cache.
  overviews.forget('room')
  ends[2]()
  await late
  expect(overviews.peek('anna', 'room')).toBeUndefined()
})
