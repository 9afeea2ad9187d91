/*
 * Checks trimming, joining without repeats, and the cut at 12,000 units; in the last row that cut
 * would split the two-unit emoji, so its half is dropped too.
 */
import { expect, test } from 'vitest'

import { sharedText } from './sharedText.ts'

test.each([
  [{ title: ' Озеро ', text: 'Озеро', url: 'https://example.org' }, 'Озеро\n\nhttps://example.org'],
  [{ title: ' ', text: undefined }, ''],
  [{ text: 'а'.repeat(12_001) }, 'а'.repeat(12_000)],
  [{ text: `${'а'.repeat(11_999)}🌊` }, 'а'.repeat(11_999)],
])('%# is handed over as one text', (params, text) => {
  expect(sharedText(params)).toBe(text)
})
