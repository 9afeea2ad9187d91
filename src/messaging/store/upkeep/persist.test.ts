/*
 * Counts the writes that keepPersisted makes while fake timers move the clock. A letter stands for
 * a chat, and the first one is at the top.
 */
import { createStore } from 'zustand/vanilla'
import { expect, test, vi } from 'vitest'
import { createMatter } from '../../../lib/work/matter.ts'
import type { LocalCache } from '../../cache/index.ts'
import type { Conversation, MessengerState } from '../../types.ts'
import { keepPersisted } from './persist.ts'

test('the chat that was used last is kept at once, since it opens the next time; all else a little later', async () => {
  vi.useFakeTimers()
  const persist = vi.fn(async () => {})
  const store = createStore(() => ({ conversations: [], messages: {} }) as unknown as MessengerState)
  keepPersisted({
    store,
    matter: createMatter(() => true),
    cache: () => ({ persist }) as unknown as LocalCache,
  })
  // Gives the count of all writes so far, not only those of this step.
  const show = async (ids: string, ms: number) => {
    store.setState({ conversations: ids.split('').map((id) => ({ id }) as Conversation) })
    await vi.advanceTimersByTimeAsync(ms)
    return persist.mock.calls.length
  }
  expect(await show('ab', 0)).toBe(0)
  expect(await show('ab', 1000)).toBe(1)
  // Another chat takes the top, so it is written without delay. The four switches that follow fall
  // within 700 ms of that and share the one timer already running, which makes the third write.
  expect(await show('ba', 0)).toBe(2)
  for (const ids of ['ab', 'ba', 'ab', 'ba']) expect(await show(ids, 0)).toBe(2)
  expect(await show('ba', 1000)).toBe(3)
  vi.useRealTimers()
})
