// Draws the stickers into assets/stickers, and writes what the picker knows of them. After a change:
//   node dev/stickers/render.ts [pack…]
import { existsSync } from 'node:fs'
import { mkdir, stat, writeFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'

import { develop } from './frames.ts'
import { packs } from './packs/index.ts'
import { drawingOf, tempoOf } from './sticker.ts'

/**
 * Both addresses are resolved from this module, so the working directory doesn't matter. The
 * closing slash is needed: without it the last folder would be dropped when a file is resolved
 * against it.
 */
const assets = new URL('../../assets/stickers/', import.meta.url)
const catalogue = new URL('../../src/media/stickers/catalogue/drawn.json', import.meta.url)
const wanted = process.argv.slice(2)

const pathOf = (folder: string, file: string) => fileURLToPath(new URL(`${folder}/${file}.webp`, assets))

for (const { id, who, folder, pixels, stickers } of packs) {
  // With no arguments all packs are drawn. An id that matches no pack is passed over silently, and
  // the catalogue is still written.
  if (wanted.length && !wanted.includes(id)) continue
  for (const sticker of stickers) {
    const path = pathOf(folder, sticker.file)
    const { moving, still } = develop(drawingOf(who, sticker), pixels, tempoOf(sticker))
    await mkdir(dirname(path), { recursive: true })
    await writeFile(path, await moving())
    // Posters of packs at 320 pixels are halved to 160; other packs keep their own size.
    const poster = await still(pixels === 320 ? 160 : pixels, sticker.poster)
    await writeFile(pathOf(folder, `${sticker.file}-poster`), poster)
  }
}

/** Sizes are those of the files: a wrong one would fail each send. */
const known = packs.map(async ({ id, title, category, folder, pixels, stickers }) => ({
  id,
  title,
  category,
  folder,
  pixels,
  stickers: await Promise.all(
    stickers
      .filter(({ file }) => existsSync(pathOf(folder, file)))
      .map(async ({ id, file, name, emoji, search }) => {
        // Read after the drawing loop has finished, so it measures the new files. Packs left out
        // of this run are measured from their existing files.
        const { size } = await stat(pathOf(folder, file))
        return { id, file, name, emoji, keywords: search, size }
      }),
  ),
}))
/**
 * Packs without a drawn file are dropped; the others keep their order.
 */
const drawn = (await Promise.all(known)).filter(({ stickers }) => stickers.length > 0)
await writeFile(catalogue, `${JSON.stringify(drawn, null, 2)}\n`)
