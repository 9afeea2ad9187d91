/*
 * Lets an entry fail a number of times and checks whether it is due at a later moment.
 */
import { expect, test } from 'vitest'

import { afterFailure, isDue } from './entries.ts'
import type { OutboxEntry } from './types.ts'

const SECOND = 1000
const DAY = 86_400 * SECOND

// One failure waits 2,000 × 2 = 4,000 ms; forty would give 64,000 and are capped at 60,000. After
// the clock goes back a day, the planned time is over a minute ahead, which counts as due.
test.each([
  ['at once', 1, 0, false],
  ['four seconds after the first failure', 1, 4 * SECOND, true],
  ['a minute after many', 40, 60 * SECOND, true],
  ['with a clock that was set back', 1, -DAY, true],
])('a message that failed is tried again: %s', (_, failures, later, isTried) => {
  const now = Date.UTC(2030, 0, 1)
  let entry: OutboxEntry = { id: '1', room: 'chat', order: 1, items: [], attempts: 0, nextAttempt: 0 }
  for (let count = 0; count < failures; count++) entry = afterFailure(entry, now)
  expect(isDue(entry, now + later)).toBe(isTried)
})
