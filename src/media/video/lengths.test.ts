/*
 * Checks both ways of telling a length against the same durations.
 */
import { expect, test } from 'vitest'

import { filmLength, videoNoteTime } from './lengths.ts'

// 1499 ms round down to one second for a film, but a note has begun its second.
test.each([
  [undefined, undefined, '0:00'],
  [-5, undefined, '0:00'],
  [0, undefined, '0:00'],
  [1, '0:01', '0:01'],
  [1499, '0:01', '0:02'],
  [1500, '0:02', '0:02'],
  [59_001, '0:59', '1:00'],
  [59_600, '1:00', '1:00'],
  [3_600_000, '60:00', '60:00'],
  [NaN, undefined, '0:00'],
  [1e308, undefined, '1440:00'],
])('%s ms are %s of a film and %s of a note', (ms, film, note) => {
  expect([filmLength(ms), videoNoteTime(ms)]).toEqual([film, note])
})
