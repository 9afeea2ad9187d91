/*
 * Finds out what the application adds to the time between accepting a call and hearing each other.
 * Two people in one chat call each other in turns, once over bare connections and once through the
 * application's buttons, with the same pause for ringing. Each call is closed before the next, and
 * the difference of the two medians is returned.
 */
import type { Page } from 'playwright-core'
import { openTalk } from '../../e2e/talk.ts'
import { openWorld } from '../../e2e/world.ts'
import { median } from '../bench.ts'
import { bareAccept, bareClose, bareOffer, joinBare } from './bare.ts'
import { heardSince, listenAnew, noteVoices } from './listening.ts'

const CALLS = 10
/** Nobody answers quicker. */
const RINGS_MS = 500

/** From "accept" until both hear each other, beyond what two pages need that hand each other their descriptions. */
export async function acceptToSound() {
  const world = await openWorld()
  try {
    const [anna, boris] = (await openTalk(world)).map(({ page }) => page)
    await anna.locator('textarea:focus').fill('Позвоню?')
    await anna.keyboard.press('Enter')
    await boris.getByText('Позвоню?').first().waitFor()
    for (const page of [anna, boris]) {
      await noteVoices(page)
      await page.reload()
      await page.locator('textarea').waitFor()
    }
    // Comes after the reload, which would wipe out what is prepared inside the pages.
    await joinBare({ anna, boris })

    const times = { app: [] as number[], bare: [] as number[] }
    // Eleven turns for ten results: the first of each kind is dropped below.
    for (let turn = 0; turn <= CALLS; turn += 1) {
      times.bare.push(await callBare(anna, boris))
      times.app.push(await call(anna, boris))
    }
    const [app, bare] = [times.app, times.bare].map((all) => median(all.slice(1)))
    return app - bare
  } finally {
    await world.close()
  }
}

/**
 * The later of the two pages counts. Both moments must be on the same clock, counted from the
 * epoch, since they come from different pages.
 */
async function bothHear(pages: Page[], accepted: number) {
  return Math.max(...(await Promise.all(pages.map((page) => heardSince(page))))) - accepted
}

async function call(anna: Page, boris: Page) {
  const pages = [anna, boris]
  await Promise.all(pages.map(listenAnew))
  await anna.getByRole('button', { name: 'Начать аудиозвонок' }).click()
  const accept = boris.getByRole('button', { name: 'Принять' })
  await accept.waitFor()
  await boris.waitForTimeout(RINGS_MS)
  // Not awaited here, because it settles with the click that follows. Awaiting it now would wait
  // forever.
  const pressed = boris.evaluate(
    () =>
      new Promise<number>((resolve) => {
        // An event's time counts from the page's own start; adding `timeOrigin` makes it
        // comparable with the other page's.
        const note = ({ timeStamp }: Event) => resolve(performance.timeOrigin + timeStamp)
        addEventListener('click', note, { capture: true, once: true })
      }),
  )
  await accept.click()
  const time = await bothHear(pages, await pressed)
  await boris.getByRole('button', { name: 'Завершить' }).click()
  // The next call may start only when the dialog has gone from both windows, not just from the one
  // that hung up.
  await Promise.all(pages.map((page) => page.getByRole('dialog').waitFor({ state: 'detached' })))
  return time
}

/**
 * The pause lies between offer and acceptance as in `call`, so preparation done while it rings is
 * left out of both times.
 */
async function callBare(anna: Page, boris: Page) {
  const pages = [anna, boris]
  await Promise.all(pages.map(listenAnew))
  await bareOffer(anna, 'boris')
  await boris.waitForTimeout(RINGS_MS)
  const time = await bothHear(pages, await bareAccept(boris))
  await Promise.all(pages.map(bareClose))
  return time
}
