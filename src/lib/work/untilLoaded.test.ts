/*
 * Runs the retry loop against fake timers: the first load rejects, the second, two seconds later,
 * gives the code.
 */
import { expect, test, vi } from 'vitest'
import { untilLoaded } from './untilLoaded.ts'

test('code that can’t be read at first is there a little later', async () => {
  vi.useFakeTimers()
  const load = vi.fn(async () => 'code')
  load.mockRejectedValueOnce(new Error('no file'))
  const loading = untilLoaded(load)
  await vi.advanceTimersByTimeAsync(5_000)
  expect(await loading).toBe('code')
  expect(load).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})
