/*
 * Checks the thumb where nothing can scroll, where the viewport has no width, where the offset
 * lies past the end and where the content is long enough for the smallest thumb.
 */
import { expect, test } from 'vitest'
import { scrollbarThumb } from './scrollbarMetrics.ts'

test.each([
  [{ viewportWidth: 300, contentWidth: 300, offset: 0 }, undefined],
  [{ viewportWidth: 0, contentWidth: 300, offset: 0 }, undefined],
  [
    { viewportWidth: 300, contentWidth: 600, offset: 900 },
    { max: 300, current: 300, fraction: 0.5, start: 0.5 },
  ],
  [
    { viewportWidth: 240, contentWidth: 24_000, offset: 0 },
    { max: 23_760, current: 0, fraction: 0.1, start: 0 },
  ],
])('a scrollbar over %o', (metrics, thumb) => expect(scrollbarThumb(metrics)).toEqual(thumb))
