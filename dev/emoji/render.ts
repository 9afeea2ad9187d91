// Makes `assets/emoji` out of the published artwork, once:
//   node dev/emoji/render.ts FOLDER
// FOLDER holds, installed and not part of this project, @lobehub/fluent-emoji-anim-1 to -4 (700 MB),
// @lobehub/fluent-emoji-3d and @fontsource/noto-color-emoji.
import { existsSync } from 'node:fs'
import { copyFile, mkdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium } from 'playwright-core'
import sharp from 'sharp'

import { emojiKey } from '../../src/media/emoji/keys.ts'
import { emojiCategories } from '../../src/media/emoji/picker/emojiCategories.ts'
import { findChromium } from '../runtime/find-chromium.ts'
import { slimmed } from './font.ts'

/**
 * FOLDER comes from the first argument; without it `join` throws here, before anything is written.
 */
const packages = join(process.argv[2], 'node_modules')
const out = fileURLToPath(new URL('../../assets/emoji', import.meta.url))
const SIDE = 256
/** A quarter smaller than as published, and nobody sees it. */
const MOVING = { quality: 65, alphaQuality: 40, effort: 6 }
const STILL = { quality: 85, effort: 6 }

/**
 * Matches whatever begins with a regional indicator, such as 🇫🇮, and the rainbow flag. Other
 * flags, 🏁 for one, are looked up in the artwork like any emoji.
 */
const isFlagOfFont = (emoji: string) => /^\p{RI}|^🏳️‍🌈$/u.test(emoji)

function find(emoji: string, ...from: string[]): string | undefined {
  const points = Array.from(emoji, (sign) => sign.codePointAt(0)!.toString(16).padStart(4, '0')).join('-')
  // Files are named by code points, with or without the selector fe0f, so ❤️ is tried as
  // 2764-fe0f, 2764 and 2764-fe0f-fe0f. All spellings are tried in one package before the next,
  // and the first file that exists wins.
  const names = [points, points.replaceAll('-fe0f', ''), `${points}-fe0f`]
  return from
    .flatMap((name) => names.map((file) => join(packages, '@lobehub', name, 'assets', `${file}.webp`)))
    .find(existsSync)
}

async function findMoving(emoji: string) {
  const path = find(emoji, ...[1, 2, 3, 4].map((part) => `fluent-emoji-anim-${part}`))
  // A picture of one frame has no `pages` and counts as 1. It doesn't move, so the answer is
  // undefined, as it is when no file is found.
  const { pages = 1 } = path ? await sharp(path).metadata() : {}
  return pages > 1 ? path : undefined
}

async function drawFlags(flags: readonly string[]) {
  const files = join(packages, '@fontsource/noto-color-emoji/files/noto-color-emoji')
  await writeFile(join(out, 'flags.woff'), slimmed(await readFile(`${files}-0-400-normal.woff`)))
  const address = `data:font/woff2;base64,${await readFile(`${files}-emoji-400-normal.woff2`, 'base64')}`

  const browser = await chromium.launch({ executablePath: findChromium() })
  const page = await browser.newPage({ viewport: { width: 800, height: 800 } })
  await page.setContent(`<style>
    @font-face { font-family: emoji; src: url(${address}) }
    body { margin: 100px; font: 400px/600px emoji }
  </style>`)
  for (const flag of flags) {
    await page.evaluate(async (sign) => {
      document.body.textContent = sign
      // Waits until the font can draw this sign; an earlier screenshot could show it missing or in
      // another font.
      await document.fonts.load('400px emoji', sign)
    }, flag)
    // The background is transparent, so trimming leaves the drawing alone. `contain` then fits it
    // without distortion: 400 by 300 becomes 256 by 192, with clear bars above and below.
    const drawn = await sharp(await page.screenshot({ omitBackground: true }))
      .trim()
      .toBuffer()
    const whole = { fit: 'contain', background: '#0000' } as const
    await sharp(drawn)
      .resize(SIDE, SIDE, whole)
      .webp(STILL)
      .toFile(join(out, `${emojiKey(flag)}-still.webp`))
  }
  await browser.close()
}

// Has to come before `drawFlags`, which writes into this folder.
await mkdir(out, { recursive: true })
const emojis = emojiCategories.flatMap((category) => category.emojis)
await drawFlags(emojis.filter(isFlagOfFont))

for (const emoji of emojis.filter((one) => !isFlagOfFont(one))) {
  const moving = await findMoving(emoji)
  const still = join(out, `${emojiKey(emoji)}-still.webp`)
  // Without a moving picture the emoji must have one in fluent-emoji-3d, which is copied
  // unchanged; if that is missing too, the copy throws and the run ends.
  if (moving) {
    // Played once; whoever wants to see it again presses it.
    const play = sharp(moving, { animated: true }).webp({ ...MOVING, loop: 1 })
    // Without `animated` sharp reads the first frame only, and that becomes the still.
    await Promise.all([
      play.toFile(join(out, `${emojiKey(emoji)}.webp`)),
      sharp(moving).webp(STILL).toFile(still),
    ])
  } else await copyFile(find(emoji, 'fluent-emoji-3d')!, still)
}
