import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { watchDevice } from './devicePresence.ts'
import { watchUpdateActivity } from './updateActivity.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const signedOutElsewhere = Object.assign(new Error(), { name: 'RemoteDeviceSignedOutError' })

function setUp() {
  const calls: string[] = []
  let fails: Error | undefined
  let foreground = true
  let tell = () => {}
  const note = (call: string) => async () => {
    // Noted before it may throw, so failed attempts show up in the list as well.
    calls.push(call)
    if (fails) throw fails
  }
  const stop = watchDevice({
    userId: 'anna',
    device: {
      ensureDeviceRegistered: note('register'),
      getOrCreateDeviceId: async () => 'device',
      touchDevicePresence: note('touch'),
      markDeviceInactive: note('away'),
    },
    client: null,
    appState: {
      isForeground: () => foreground,
      observe(listener) {
        tell = () => listener('focus')
        return () => {
          tell = () => {}
        }
      },
    },
    onSignedOut: () => calls.push('signed out'),
  })
  return {
    stop,
    fail: (error: Error) => void (fails = error),
    look(at: boolean) {
      foreground = at
      tell()
    },
    async happened() {
      // Advancing by nothing still lets waiting promises finish, so their calls are in the list
      // before it is read.
      await vi.advanceTimersByTimeAsync(0)
      // splice empties the list, so each expectation sees only what is new.
      return calls.splice(0)
    },
  }
}

test('"there" while somebody looks at the window, "away" as soon as they turn to another', async () => {
  const watch = setUp()
  expect(await watch.happened()).toEqual(['register', 'touch'])
  vi.advanceTimersByTime(50_000)
  expect(await watch.happened()).toEqual(['touch', 'touch'])
  watch.look(false)
  // Fifty seconds brought two touches in front; behind, they may bring none after the one 'away'.
  vi.advanceTimersByTime(50_000)
  expect(await watch.happened()).toEqual(['away'])

  watch.fail(new Error('offline'))
  watch.look(true)
  // A touch that fails for an ordinary reason is followed by a new registration, which is tried
  // even though it fails here too.
  expect(await watch.happened()).toEqual(['touch', 'register'])

  watch.stop()
  watch.look(false)
  vi.advanceTimersByTime(50_000)
  expect(await watch.happened()).toEqual([])
})

test('a sign-out from another computer is acted on once', async () => {
  const watch = setUp()
  await watch.happened()
  watch.fail(signedOutElsewhere)
  watch.look(true)
  watch.look(true)
  // Both looks send their touch before either rejection is handled, yet the two failures lead to a
  // single sign-out and no registration.
  expect(await watch.happened()).toEqual(['touch', 'touch', 'signed out'])
  vi.advanceTimersByTime(50_000)
  expect(await watch.happened()).toEqual([])
})

test('an update waits while messages wait, and while nobody can tell', async () => {
  const told: boolean[] = []
  let outbox = async () => true
  const report = async (busy: boolean) => void told.push(busy)
  const next = () => vi.advanceTimersByTimeAsync(5_000)

  const stop = watchUpdateActivity({ busy: false, hasPendingOutbox: () => outbox(), report })
  await vi.advanceTimersByTimeAsync(0)
  outbox = async () => false
  await next()
  outbox = async () => Promise.reject(new Error('cache_unavailable'))
  await next()
  // One entry for each state of the outbox: waiting messages are busy, an empty outbox is free,
  // and an outbox that can't be read is busy again.
  expect(told).toEqual([true, false, true])

  stop()
  await next()
  expect(told).toHaveLength(3)

  // A call that begins is told within the change itself.
  watchUpdateActivity({ busy: true, hasPendingOutbox: async () => false, report })()
  // The watch is stopped in the same statement that starts it, and no timer moves, so this fourth
  // entry must come from a synchronous report.
  expect(told.at(3)).toBe(true)
})
