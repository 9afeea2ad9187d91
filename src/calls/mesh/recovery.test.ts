/*
 * Runs the recovery of lost members on a fake clock and writes down each restart and each giving
 * up with the seconds since the start. The tests compare that list, so they check both the order
 * and the exact times.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { createRecovery } from './recovery.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * `reachesService` decides by the elapsed second whether a restart succeeds; one that throws is
 * noted all the same.
 */
function setUp(reachesService: (second: number) => boolean = () => true) {
  const since = Date.now()
  const events: string[] = []
  const note = (what: string) => events.push(`${what} ${(Date.now() - since) / 1000}`)
  const recovery = createRecovery({
    async restart() {
      note('restart')
      if (!reachesService((Date.now() - since) / 1000)) throw new Error('offline')
    },
    giveUp: () => note('given up'),
  })
  return { recovery, events }
}

test.each([
  ['failed', ['restart 0', 'restart 5', 'given up 30']],
  ['disconnected', ['restart 1.5', 'restart 6.5', 'given up 30']],
] as const)('somebody %s is looked for twice and has half a minute to come back', async (state, expected) => {
  const { recovery, events } = setUp()
  recovery.lost('anna', state)
  await vi.advanceTimersByTimeAsync(20_000)
  // At 20 seconds both restarts are spent and the loss is already known, so the grace still ends
  // at 30 and not at 50.
  recovery.lost('anna', 'disconnected') // part of every restart, and no new loss
  await vi.advanceTimersByTimeAsync(60_000)
  expect(events).toEqual(expected)
})

test('while this computer is offline, no attempt is used up', async () => {
  const { recovery, events } = setUp((second) => second > 12)
  recovery.lost('anna', 'failed')
  await vi.advanceTimersByTimeAsync(25_000)
  // The attempts at 0, 5 and 10 fail and don't count. Those at 15 and 20 do, which makes two, so
  // none follows at 25.
  expect(events).toEqual(['restart 0', 'restart 5', 'restart 10', 'restart 15', 'restart 20'])
  recovery.found('anna')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(events).toHaveLength(5)
})
