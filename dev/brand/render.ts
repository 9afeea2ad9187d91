// Draws every icon and brand image from the vector drawings in assets/brand. Run it after changing one:
//   node dev/brand/render.ts
import { readFileSync, writeFileSync } from 'node:fs'

import { Resvg } from '@resvg/resvg-js'

const PRIMARY = '#4E5BFF'
const assets = new URL('../../assets/', import.meta.url)
const drawing = (name: string) => readFileSync(new URL(`brand/${name}.svg`, assets), 'utf8')
const save = (path: string, bytes: Uint8Array) => writeFileSync(new URL(path, assets), bytes)

const png = (svg: string, width: number) =>
  new Resvg(svg, { fitTo: { mode: 'width', value: width } }).render().asPng()
const inside = (svg: string) => svg.replace(/^[^>]*>|<\/svg>\s*$/g, '')
const frame = (size: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}">${content}</svg>`

const appIcon = drawing('app-icon')
const tray = drawing('tray')
const [upright = '', leaning = ''] = drawing('mark').match(/<path[^>]*>/g) ?? []

// macOS expects the tile inset on a clear canvas, with the corners already round.
const tile = 824
const edge = (1024 - tile) / 2
const macIcon = frame(
  1024,
  `<clipPath id="tile"><rect x="${edge}" y="${edge}" width="${tile}" height="${tile}" rx="185"/></clipPath>
  <g clip-path="url(#tile)"><g transform="translate(${edge} ${edge}) scale(${tile / 1024})">${inside(appIcon)}</g></g>`,
)

// At 16 px the full icon blurs; the tray's drawing was made for that size.
const smallIcon = frame(
  16,
  `<rect width="16" height="16" fill="${PRIMARY}"/><g fill="#fff">${inside(tray)}</g>`,
)

/** A Windows icon file: a directory of PNG images. */
function ico(images: { size: number; png: Uint8Array }[]) {
  const head = Buffer.alloc(6 + 16 * images.length)
  head.writeUInt16LE(1, 2)
  head.writeUInt16LE(images.length, 4)
  let offset = head.length
  images.forEach(({ size, png }, index) => {
    const entry = 6 + 16 * index
    head.writeUInt8(size % 256, entry) // 256 is written as 0
    head.writeUInt8(size % 256, entry + 1)
    head.writeUInt16LE(1, entry + 4)
    head.writeUInt16LE(32, entry + 6)
    head.writeUInt32LE(png.length, entry + 8)
    head.writeUInt32LE(offset, entry + 12)
    offset += png.length
  })
  return Buffer.concat([head, ...images.map((image) => image.png)])
}

const windowsSizes = [16, 24, 32, 48, 64, 128, 256]
const windowsIcon = ico(
  windowsSizes.map((size) => ({ size, png: png(size === 16 ? smallIcon : appIcon, size) })),
)

save('icons/icon-macos.png', png(macIcon, 1024))
save('icons/icon.ico', windowsIcon)
save('icons/trayTemplate.png', png(tray, 18))
save('icons/trayTemplate@2x.png', png(tray, 36))

// The mark in two layers, so that the leaning line can move by itself.
const mark = (content: string) => frame(24, `<g fill="${PRIMARY}">${content}</g>`)
save('images/talvek-logo.png', png(appIcon, 1024))
save('images/talvek-splash-bubble.png', png(mark(upright), 360))
save('images/talvek-splash-handset.png', png(mark(leaning), 360))
