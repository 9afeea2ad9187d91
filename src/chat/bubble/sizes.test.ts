/*
 * Tests that a picture's frame stays as it was first given while its measured size goes to the
 * cache, and that album tiles stand in the expected rows and cover the whole room.
 */
import { expect, test } from 'vitest'

import type { Message } from '../../messaging/index.ts'
import { albumTiles } from './album/albumTiles.ts'
import { createPictureSizes } from './sizes.ts'

const photo = (width?: number, height?: number, kind: Message['kind'] = 'image') =>
  ({ id: 'a', kind, attachment: { id: 'a', kind, mimeType: 'image/png', width, height } }) as Message

test('the first frame of a picture is its last one, and its true size is kept for the next time', () => {
  const kept: unknown[] = []
  const cache = { rememberDimensions: async (...size: unknown[]) => void kept.push(size) }
  const messenger = { foundation: { caches: { activeLocalCache: () => cache } } }
  const open = () => createPictureSizes({ messenger: messenger as never })

  const pictures = open()
  expect(pictures.frameOf(photo())).toEqual({ width: 280, height: 210 })
  // Rounded to 800 by 600, which makes the next line a repeat; the zero and NaN after it fail the
  // size check, so the cache is told just once.
  pictures.measure('a', { width: 800.4, height: 599.6 })
  pictures.measure('a', { width: 800, height: 600 })
  pictures.measure('a', { width: 0, height: NaN })
  expect(pictures.frameOf(photo(800, 600))).toEqual({ width: 280, height: 210 })
  expect(kept).toEqual([['a', 800, 600]])

  // A width of 0 spoils the pair, however finite the height, so a fresh chat falls back to 280 by
  // 210.
  expect(open().frameOf(photo(0, 1e308))).toEqual({ width: 280, height: 210 })
  expect(open().frameOf(photo(undefined, undefined, 'video'))).toBeUndefined()
})

test.each([
  [1, [1]],
  [2, [2]],
  [4, [2, 2]],
  [5, [3, 2]],
  [7, [3, 2, 2]],
  [10, [3, 3, 2, 2]],
])('%i photos fill their room in rows of %o', (count, rows) => {
  const tiles = albumTiles(count)
  // A tile's y times the number of rows, rounded, is its row: with three rows, a y near 0.333
  // counts for row 1.
  expect(rows.map((_, row) => tiles.filter(({ y }) => Math.round(y * rows.length) === row).length)).toEqual(
    rows,
  )
  expect(tiles.reduce((room, { width, height }) => room + width * height, 0)).toBeCloseTo(1)
})
