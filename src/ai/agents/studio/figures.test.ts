import { expect, test } from 'vitest'
import { barHeights, money } from './figures.ts'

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

test('money that nobody knows yet is none', () => {
  expect([money(undefined), money(0), money(12.5)]).toEqual(['0 €', '0.00 €', '12.50 €'])
})
