/*
 * Runs the retrying of single pictures and the search for saved ones on fake timers, so that waits
 * of seconds and minutes pass at once. Failures are switched on and off by a flag, and the
 * recorded calls show what was tried, and from where.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createImageDeliveryRecovery, createImageResultDiscovery } from './imageRecovery.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const image = (sourceOperationId: string) => ({ sourceOperationId }) as never

test('a picture is tried three times, then again when somebody wants it; others go on meanwhile', async () => {
  const tried: string[] = []
  const last = new Map<string, string>()
  let isBroken = true
  const recovery = createImageDeliveryRecovery({
    current: () => true,
    update: (id, status) => last.set(id, status),
    async deliver({ sourceOperationId: id }) {
      tried.push(id)
      if (id === 'a' && isBroken) throw new Error('lost')
    },
  })
  void recovery.observeResult('a', async () => image('a'))
  // Seen twice but followed once: "a" appears in `tried` only for its own three attempts.
  void recovery.observeResult('a', async () => image('a'))
  await recovery.observeResult('b', async () => image('b'))
  // Nothing to load counts as delivered, without any call of `deliver`.
  await recovery.observeResult('there already', async () => null)
  expect([...last.values()]).toEqual(['retrying', 'delivered', 'delivered'])

  await vi.advanceTimersByTimeAsync(60_000)
  // The second and third attempts come 5 and then 10 seconds after a failure; "b" didn't wait for
  // them.
  expect(tried).toEqual(['a', 'b', 'a', 'a'])
  expect(last.get('a')).toBe('unavailable')
  isBroken = false
  recovery.retry('a')
  await vi.advanceTimersByTimeAsync(0)
  expect(last.get('a')).toBe('delivered')
})

test('all pages are read, after a failure from where it was, and nothing once the room is left', async () => {
  const asked: (string | null)[] = []
  const seen: string[] = []
  const given: boolean[] = []
  let isAway = false
  const discovery = createImageResultDiscovery({
    current: () => true,
    async list(cursor) {
      asked.push(cursor)
      if (isAway) throw new Error('away')
      // The first page succeeds and makes the next request fail, so the first sweep breaks off
      // after "a".
      isAway = !cursor
      const operationId = cursor ? 'b' : 'a'
      return { items: [{ taskId: 'task', operationId }], nextCursor: cursor ? null : 'a' }
    },
    observe: async ({ operationId }) => void seen.push(operationId),
    unavailable: (isSo) => given.push(isSo),
  })
  discovery.start()
  await vi.advanceTimersByTimeAsync(0)
  isAway = false
  await vi.advanceTimersByTimeAsync(5_000)
  expect(asked).toEqual([null, 'a', 'a'])
  expect(seen).toEqual(['a', 'b'])

  isAway = true
  await vi.advanceTimersByTimeAsync(120_000)
  // Three more requests: the regular look after 30 seconds, then two retries. The third failure in
  // a row ends the search, and only then is `true` reported.
  expect(asked).toHaveLength(6)
  expect(given).toEqual([false, false, false, false, true])
  isAway = false
  discovery.retry()
  discovery.stop()
  await vi.advanceTimersByTimeAsync(120_000)
  // The retry had already asked for a page when the search was stopped; its picture is no longer
  // passed on.
  expect(asked).toHaveLength(7)
  expect(seen).toEqual(['a', 'b'])
})
