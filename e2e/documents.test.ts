// A document that takes its time: lines break and windows end on both sides while it is on its way.
import { createHash, randomBytes } from 'node:crypto'
import { createReadStream, mkdtempSync, rmSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { takePicture } from './pictures.ts'
import { openTalk, RUSSIAN } from './talk.ts'
import { openWorld, type World } from './world.ts'

/**
 * A file of random bytes goes from Anna to Boris, and the hashes of the original and the saved
 * copy are compared at the end. On the way, Anna's line is cut and her program killed during the
 * upload; Boris stops one download and is killed during the next. Each break waits for passes, so
 * that it falls in the middle of a transfer and not before or after it.
 */
const MB = 1024 ** 2
/** With three hundred it takes minutes on a busy machine. */
const SIZE = Number(process.env.LARGE_FILE_MB ?? 40) * MB
const PATIENCE = { timeout: 240_000 }

let world: World
const folder = mkdtempSync(join(tmpdir(), 'talvek-documents-'))
beforeAll(async () => void (world = await openWorld()))
afterAll(async () => {
  await world.close()
  rmSync(folder, { recursive: true, force: true })
})

const card = (page: Page) => page.getByRole('feed').getByText('Архив.zip')
const progress = (page: Page) => page.getByRole('feed').getByRole('progressbar')
/** When it has come further than this many percent. */
const passes = (page: Page, percent: number) =>
  expect
    .poll(async () => Number(await progress(page).getAttribute('aria-valuenow')), {
      ...PATIENCE,
      interval: 20,
    })
    .toBeGreaterThan(percent)

/**
 * Reads the file as a stream, so that a size of hundreds of megabytes needn't fit into memory.
 */
async function hashOf(path: string) {
  const hash = createHash('sha256')
  for await (const chunk of createReadStream(path)) hash.update(chunk as Buffer)
  return hash.digest('hex')
}

test('a large document arrives whole, whatever breaks on its way', { timeout: 600_000 }, async () => {
  const original = join(folder, 'Архив.zip')
  const file = await open(original, 'w')
  // Random bytes make no two pieces alike, so a lost, doubled or misplaced one changes the hash. A
  // size that isn't a whole number of megabytes is rounded up: 1.5 gives two writes.
  for (let at = 0; at < SIZE; at += MB) await file.write(randomBytes(MB))
  await file.close()
  let [anna, boris] = await openTalk(world)

  await anna.page.getByRole('button', { name: 'Прикрепить' }).click()
  // The wait for the file chooser has to begin before the click that opens it.
  const [dialog] = await Promise.all([
    anna.page.waitForEvent('filechooser'),
    anna.page.getByRole('button', { name: /^Документ/ }).click(),
  ])
  await dialog.setFiles(original)
  await anna.page.getByText('Архив.zip').waitFor()
  await anna.page.keyboard.press('Enter')
  await passes(anna.page, 20)
  anna.line.cut()
  await takePicture(anna.page, 'cut off')
  await anna.kill()
  // The line is still cut when Anna starts again, so the card below has to come from what her
  // computer kept.
  anna = await world.openPerson('anna', RUSSIAN)
  await card(anna.page).waitFor()
  await takePicture(anna.page, 'started without a line')
  anna.line.mend()
  await passes(anna.page, 20)
  await takePicture(anna.page, 'goes on')

  await boris.page.getByRole('button', { name: /Анна/ }).first().click()
  await card(boris.page).waitFor(PATIENCE)
  await card(boris.page).click()
  await passes(boris.page, 10)
  await takePicture(boris.page, 'fetches')
  // A click on the card during a download stops it, and the progress bar goes away.
  await card(boris.page).click()
  await progress(boris.page).waitFor({ state: 'detached' })
  await takePicture(boris.page, 'left')

  await card(boris.page).click()
  await passes(boris.page, 10)
  await boris.kill()
  boris = await world.openPerson('boris', RUSSIAN)
  await card(boris.page).click()
  // The button may take as long to appear as the rest of the download, hence the long patience.
  await boris.page.getByRole('button', { name: 'Скачать файл' }).click(PATIENCE)
  const target = join(folder, 'saved.zip')
  await boris.answerDialog(target)
  await boris.page.getByText('Файл сохранён').waitFor(PATIENCE)
  await takePicture(boris.page, 'saved')
  expect(await hashOf(target)).toBe(await hashOf(original))
})
