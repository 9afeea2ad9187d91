import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'

const folder = process.env.TALVEK_PICTURES
let taken = 0

/** Keeps what a window shows right now, for somebody who asked for it: `TALVEK_PICTURES` names the folder. */
export async function takePicture(page: Page, name: string) {
  if (!folder) return
  mkdirSync(folder, { recursive: true })
  taken += 1
  await page.screenshot({ path: join(folder, `${String(taken).padStart(2, '0')} ${name}.png`) })
}
