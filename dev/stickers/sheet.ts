// Puts packs on one sheet, to be looked at before they are rendered:
//   node dev/stickers/sheet.ts sheet.png [pack…]
import sharp from 'sharp'

import { develop, pixels } from './frames.ts'
import { packs } from './packs/index.ts'
import { at, text } from './shapes.ts'
import { drawingOf, tempoOf } from './sticker.ts'

const SIZE = 180
const LABEL = 24
const COLUMNS = 8

const [path = 'sheet.png', ...wanted] = process.argv.slice(2)
/**
 * With no ids given, every pack is shown. The order is that of packs, not of the arguments.
 */
const shown = packs
  .filter(({ id }) => !wanted.length || wanted.includes(id))
  .flatMap(({ who, stickers }) => stickers.map((sticker) => ({ who, sticker })))

/**
 * Tiles are drawn concurrently, but each place comes from the index, so it does not matter which
 * finishes first.
 */
const tiles = await Promise.all(
  shown.map(async ({ who, sticker }, index) => {
    const picture = await develop(drawingOf(who, sticker), SIZE, tempoOf(sticker)).still(SIZE, sticker.poster)
    // The name is drawn on a full square of 100 units, where size 7 becomes 12.6 pixels, and only
    // the top 24 pixel rows are kept below.
    const name = pixels(
      at({ x: 50, y: 8 }, text(sticker.name, 7, '#223', 0)),
      { x: 0, y: 0, size: 100 },
      SIZE,
    )
    const label = sharp(name, { raw: { width: SIZE, height: SIZE, channels: 4 } })
    // Index 10 lands in column 2 of row 1: left 360, top 204.
    const [left, top] = [(index % COLUMNS) * SIZE, Math.floor(index / COLUMNS) * (SIZE + LABEL)]
    return [
      { input: picture, left, top },
      {
        input: await label.extract({ left: 0, top: 0, width: SIZE, height: LABEL }).png().toBuffer(),
        left,
        top: top + SIZE,
      },
    ]
  }),
)
const height = Math.ceil(shown.length / COLUMNS) * (SIZE + LABEL)
await sharp({ create: { width: COLUMNS * SIZE, height, channels: 4, background: '#c2d3da' } })
  .composite(tiles.flat())
  .png()
  .toFile(path)
