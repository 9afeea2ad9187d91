/*
 * Drives `watchFeed` with a fake clock and a scripted connection, so that an hour of sleep or a
 * long row of failures passes at once. Each channel that is built leaves its status callback in
 * `reports`; a test plays the service by calling one, moves the clock, and counts the entries to
 * see how many attempts were made.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { watchFeed } from './feed.ts'
import { createTestAppState } from './testing/appState.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A connection that never notices anything by itself. */
function watch() {
  const reports: ((status: string) => void)[] = []
  const realtime = { disconnect: vi.fn(async () => {}), connect: vi.fn(), isConnected: () => true }
  const channel = () => ({ subscribe: (report: (status: string) => void) => reports.push(report) })
  const appState = createTestAppState()
  const subscribed = vi.fn()
  const stop = watchFeed({
    client: { channel, realtime, removeChannel: async () => {} } as never,
    name: 'sync',
    appState,
    bind: (made) => made,
    subscribed,
  })
  return { reports, realtime, appState, subscribed, stop }
}

test('after the machine slept, the connection is made anew', async () => {
  const { reports, realtime, subscribed, stop } = watch()
  reports[0]('SUBSCRIBED')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(realtime.connect).not.toHaveBeenCalled()
  // Moves the wall clock without firing timers, as sleep does: the next 8-second check finds over
  // an hour since the last one and reconnects.
  vi.setSystemTime(Date.now() + 3_600_000)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(realtime.connect).toHaveBeenCalledOnce()
  reports[1]('SUBSCRIBED')
  expect(subscribed).toHaveBeenCalledTimes(2)
  stop()
})

test('attempts become rare while the network is away, and the next one follows its return at once', async () => {
  const { reports, appState, stop } = watch()
  for (let failures = 0; failures < 6; failures += 1) {
    reports.at(-1)!('CHANNEL_ERROR')
    await vi.advanceTimersByTimeAsync(10_000)
  }
  // Six failures have doubled the pause from 700 ms up to its ceiling of 10 seconds, so this
  // seventh brings no attempt within 5 seconds; `online` sets the pause back to 700 ms.
  reports.at(-1)!('CHANNEL_ERROR')
  const attempts = reports.length
  await vi.advanceTimersByTimeAsync(5_000)
  expect(reports).toHaveLength(attempts)
  appState.tell('online')
  await vi.advanceTimersByTimeAsync(1_000)
  expect(reports).toHaveLength(attempts + 1)
  stop()
})
