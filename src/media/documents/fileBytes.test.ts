/*
 * Checks the choice of unit and the rounding at its borders; the expected texts need a locale that
 * writes 1,024 and 1.5.
 */
import { expect, test } from 'vitest'

import { formatFileBytes } from './fileBytes.ts'

test.each([
  [0, '0 Б'],
  [1024, '1 КБ'],
  [1536, '1.5 КБ'],
  [1024 ** 2 - 1, '1,024 КБ'],
  [3 * 1024 ** 3, '3 ГБ'],
  [2048 * 1024 ** 3, '2,048 ГБ'],
])('%i bytes are "%s"', (bytes, text) => expect(formatFileBytes(bytes)).toBe(text))
