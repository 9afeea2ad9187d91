/*
 * Checks the scaling of bars, including the floor for zeros and revenues below one.
 */
import { expect, test } from 'vitest'
import { barHeights } from './figures.ts'

test.each([
  [
    [5, 0, 10],
    [52.5, 12, 105],
  ],
  [
    [0, 0],
    [12, 12],
  ],
  [[0.5], [52.5]],
])('revenues %j are bars of %j', (series, heights) => expect(barHeights(series)).toEqual(heights))
