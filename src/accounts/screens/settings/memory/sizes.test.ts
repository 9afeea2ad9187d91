/*
 * Pins the edges of the size labels: zero, rounding and the step to each larger unit.
 */
import { expect, test } from 'vitest'

import { formatCacheSize } from './sizes.ts'

test.each([
  [0, '0 КБ'],
  [1, '1 КБ'],
  [1536, '2 КБ'],
  [1048575, '1024 КБ'],
  [1048576, '1.0 МБ'],
  [1073741824, '1.0 ГБ'],
])('%i bytes are %s', (bytes, text) => expect(formatCacheSize(bytes)).toBe(text))
