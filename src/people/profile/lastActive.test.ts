/*
 * Pins the Russian wording, with a moment built from local time so that the zone doesn't matter,
 * and undefined for 1970 or no time.
 */
import { expect, test } from 'vitest'
import { lastActive } from './lastActive.ts'

test.each([
  [new Date(2026, 9, 5, 7, 4).toISOString(), '05 окт., 07:04'],
  ['1970-01-01T00:00:00+00:00', undefined],
  [undefined, undefined],
])('%s is told as %s', (time, told) => expect(lastActive(time, 'ru')).toBe(told))
