/*
 * Checks that pages are counted in whole signs and join back into the text.
 */
import { expect, test } from 'vitest'

import { pagesOf } from './pages.ts'

test('a text is cut into pages, and an emoji at the edge of one stays whole', () => {
  expect(pagesOf('')).toEqual([])
  // The whale takes two UTF-16 units, 7999 and 8000, so a cut by string length would split it.
  const text = `${'a'.repeat(7999)}🐳${'b'.repeat(12_000)}`
  const pages = pagesOf(text)
  expect(pages.map((page) => Array.from(page).length)).toEqual([8000, 8000, 4000])
  expect(pages[0].endsWith('🐳')).toBe(true)
  expect(pages.join('')).toBe(text)
})
