/*
 * Tests sticker search and the row layout of the picker without any DOM. Search runs on two small
 * packs whose names, keywords and emoji each reach a different way of matching; the layout test
 * follows one width from columns to offsets to visible rows.
 */
import { expect, test } from 'vitest'

import type { CatalogueSticker } from '../catalogue/index.ts'
import { gridOf, inView, pickerRows } from './rows.ts'
import { filterStickerPacks } from './search.ts'

const sticker = (name: string, emoji = '🍕', keywords = '') =>
  ({ id: name, name, emoji, keywords }) as CatalogueSticker

const packs = [
  {
    id: 'pizza',
    title: 'Pizza',
    stickers: [sticker('Hello wave'), sticker('Cook'), sticker('Fight pineapple')],
  },
  {
    id: 'raccoon',
    title: 'Raccoon',
    stickers: [
      sticker('Hi! · Chaos', '👋'),
      sticker('Nope', '🙅', 'no, never'),
      sticker('Café', '☕', 'okay, Ёлка'),
    ],
  },
]

// "ok" finds Cook as a part of its name, and Café because its keyword "okay" shares a synonym
// group. "good bye" finds nothing: a query is compared whole with single synonym words.
test.each([
  ['  ', ['Hello wave', 'Cook', 'Fight pineapple', 'Hi! · Chaos', 'Nope', 'Café']],
  ['Привет', ['Hello wave', 'Hi! · Chaos']],
  ['olá', ['Hello wave', 'Hi! · Chaos']],
  ['согласен', ['Nope', 'Café']], // it means yes, and with a "не" no
  ['ok', ['Cook', 'Café']],
  ['pizza', ['Hello wave', 'Cook', 'Fight pineapple']],
  ['cafe', ['Café']],
  ['елка', ['Café']],
  ['👋', ['Hello wave', 'Hi! · Chaos']],
  ['good bye', []],
])('"%s" finds %j', (query, expected) => {
  const found = filterStickerPacks(packs, query)
  expect(found.flatMap(({ stickers }) => stickers.map(({ name }) => name))).toEqual(expected)
  expect(found.every(({ stickers }) => stickers.length)).toBe(true)
})

test('rows have known places, so that only those in view are drawn', () => {
  const widths = [200, 320, 700, 1200]
  // At 200 wide, 184 remain and only two cells of 76 would fit, so the minimum of three makes them
  // 61.
  expect(widths.map((width) => Object.values(gridOf(width)))).toEqual([
    [3, 61],
    [4, 76],
    [8, 85],
    [8, 148],
  ])
  const stickers = Array.from({ length: 10 }, (_, index) => sticker(`${index}`))
  const rows = pickerRows(
    [
      { id: 'recent', title: 'Recent', stickers: [] },
      { id: 'a', title: 'A', stickers },
    ],
    gridOf(320),
  )
  expect(rows.map(({ key, offset, stickers }) => [key, offset, stickers.length])).toEqual([
    ['recent:title', 0, 0],
    ['a:title', 32, 0],
    ['a:0', 64, 4],
    ['a:4', 140, 4],
    ['a:8', 216, 2],
  ])
  // a:0 has 85% of its height above 128.6, just short of 130, so it isn't seen. The spare 90 on
  // both sides still draws it.
  const { seen, drawn } = inView(rows, { top: 130, height: 90 })
  expect(seen.map(({ key }) => key)).toEqual(['a:4'])
  expect(drawn).toHaveLength(4)
})
