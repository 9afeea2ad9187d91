/*
 * Checks the arithmetic that places a photo in its frame. One table feeds single transforms to the
 * clamp, and a second test chains three zooms about one point, each starting from the result
 * before it.
 */
import { expect, test } from 'vitest'

import { clampImageTransform, initialImageTransform, zoomImageAt } from './zoom.ts'

const square = { width: 1000, height: 1000, imageWidth: 1000, imageHeight: 1000 }
/**
 * Fits at 0.25, so at scale 2 it measures 2000 by 500: it overflows by 500 on either side and not
 * at all in height.
 */
const wide = { ...square, imageWidth: 4000 }

test.each([
  ['a photo that fits stays in the middle', { scale: 1, x: 300, y: -300 }, square, initialImageTransform],
  ['it moves as far as it overflows', { scale: 2, x: 900, y: 90 }, wide, { scale: 2, x: 500, y: 0 }],
  ['nobody gets farther or nearer than that', { scale: 9, x: 0, y: 0 }, square, { scale: 4, x: 0, y: 0 }],
  ['nor away from it', { scale: 0.1, x: 0, y: 0 }, square, initialImageTransform],
  [
    'a size of nothing breaks nothing',
    { scale: 2, x: 5, y: NaN },
    { ...square, imageWidth: 0, imageHeight: 0 },
    { scale: 2, x: 0, y: 0 },
  ],
])('%s', (_, transform, viewport, expected) => {
  expect(clampImageTransform(transform, viewport)).toEqual(expected)
})

test('what lies under the pointer stays there while one comes nearer and goes away again', () => {
  const point = { x: 120, y: -80 }
  const under = ({ scale, x, y }: typeof initialImageTransform) => [
    (point.x - x) / scale,
    (point.y - y) / scale,
  ]
  const near = zoomImageAt(initialImageTransform, 2.5, point.x, point.y, square)
  const nearer = zoomImageAt(near, 3.7, point.x, point.y, square)
  for (const transform of [near, nearer])
    expect(under(transform)).toEqual([expect.closeTo(120), expect.closeTo(-80)])
  // At scale 1 nothing overflows, so the clamp brings the photo back to the middle.
  expect(zoomImageAt(nearer, 1, point.x, point.y, square)).toEqual(initialImageTransform)
})
