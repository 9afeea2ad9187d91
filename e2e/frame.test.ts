// The frame around every screen, in a real window: what outlasts a restart, links from outside, sheets.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { buildShell } from '../app/build.ts'
import { buildPage } from '../dev/build.ts'
import { startService, type Service } from '../dev/service/index.ts'
import { LAUNCH_OVERLAY_ID } from '../src/lib/bridge.ts'
import { openWindow, startShell, type TalvekWindow, type WindowOptions } from './window.ts'
import { register } from './world.ts'

/**
 * Builds the shell and the page once into a temporary folder, then drives real windows against one
 * service. Each test opens its own window through open, which leaves it in the shared variable
 * that go and the clean-up use. A restart means quitting and opening again with the same userData,
 * which carries over what the first window stored.
 */
const folder = mkdtempSync(join(tmpdir(), 'talvek-frame-'))
const main = join(folder, 'app/main.js')
let service: Service
let talvek: TalvekWindow

// The service comes first because the page is built against it.
beforeAll(async () => {
  service = await startService()
  await buildShell({ outDir: join(folder, 'app') })
  await buildPage(service, { mode: 'workshop', outDir: join(folder, 'desktop-dist') })
})
// Quits the window opened last. A test that restarts has to quit the earlier one itself, since
// open replaces the variable.
afterEach(() => talvek.quit())
afterAll(async () => {
  await service.close()
  rmSync(folder, { recursive: true })
})

async function open(options: WindowOptions = {}) {
  talvek = await openWindow({ main, size: { width: 1240, height: 800 }, ...options })
  // Until the overlay is gone the app isn't ready to be looked at or clicked.
  await talvek.page.locator(`#${LAUNCH_OVERLAY_ID}`).waitFor({ state: 'detached' })
  return talvek.page
}

/**
 * Resolves the path against the present address, so tests needn't know where the page is served
 * from. It loads the page anew and needs an open window.
 */
const go = (path: string) => talvek.page.goto(new URL(path, talvek.page.url()).href)

test('the first picture after a restart is the chats, in the chosen theme and language; whoever signs out stays out', async () => {
  const page = await open()
  await register(page, { login: 'vera2026', password: 'correct horse', name: 'Вера' })
  await page.getByRole('button', { name: 'Profile' }).click()
  const look = () => page.evaluate(() => [document.documentElement.className, document.documentElement.lang])
  await expect.poll(look).toEqual(['light', 'en'])
  await page.getByRole('radio', { name: 'Dark' }).click()
  await page.getByRole('button', { name: 'English' }).click()
  await page.getByRole('radio', { name: 'Türkçe' }).click()
  await expect.poll(look).toEqual(['dark', 'tr'])
  await talvek.quit()

  const again = await open({ userData: talvek.userData })
  // Read once, without a poll: a first picture in the light theme or in English that is corrected
  // a moment later would fail here.
  expect(
    await again.evaluate(() => [
      document.documentElement.className,
      document.documentElement.lang,
      document.querySelector('h1')?.textContent,
    ]),
  ).toEqual(['dark', 'tr', 'Sohbetler'])

  // Puts another screen into the history, so that going back after signing out has somewhere to
  // lead.
  await go('/new-group')
  await again.locator('input:focus').waitFor()
  await again.keyboard.press('Escape')
  await again.getByRole('button', { name: 'Profil' }).click()
  await again.getByRole('button', { name: 'Bu cihazda oturumu kapat' }).click()
  await again.getByRole('alertdialog').getByRole('button').last().click()
  const door = again.locator('input[autocomplete=username]')
  await door.waitFor()
  // Going back must not bring a signed-in screen into view again, so the sign-in field has to be
  // there still.
  await again.goBack()
  await door.waitFor()
  expect(new URL(again.url()).pathname).toBe('/')
})

test('the keyboard goes through the chats row by row, and past them in one step', async () => {
  const page = await open()
  await go('/_sidebar?chats=200')
  const focused = () =>
    page.evaluate(
      () => document.activeElement?.getAttribute('aria-label') ?? document.activeElement?.textContent,
    )

  await page.getByRole('textbox').focus()
  await page.keyboard.press('Tab')
  expect(await focused()).toMatch(/ 2$/) // the open one
  // Starts at row 2, so the first press leads to 3 and the thirtieth to 32. The space in the
  // pattern keeps 13 from passing for 3.
  for (let row = 0; row < 30; row++) {
    await page.keyboard.press('ArrowDown')
    await expect.poll(focused).toMatch(new RegExp(` ${row + 3}$`)) // those out of sight are drawn on the way
  }
  // A held key is faster than the pictures of a busy machine.
  await page.evaluate(() => {
    const press = () => new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true })
    // Ten presses in one go, with no time to draw in between. The focused element is looked up
    // again for each, since the focus moves with every press: 32 and 10 make 42.
    for (let times = 0; times < 10; times++) document.activeElement!.dispatchEvent(press())
  })
  expect(await focused()).toMatch(/ 42$/)
  // The list is a single stop for Tab, so one press leaves it however many rows it has.
  await page.keyboard.press('Tab')
  expect(await focused()).toBe('Chats')
})

test('a link that somebody opens before they have an account opens once they have one', async () => {
  const page = await open({ args: ['talvek://c/news_room'] })
  // Registration asks for one thing after another, and fill waits for the next field to appear.
  const type = async (field: string, text: string) => {
    await page.locator(field).first().fill(text)
    await page.keyboard.press('Enter')
  }
  await type('input[autocomplete=username]', 'anna2026')
  await type('input[autocomplete=new-password]', 'correct horse')
  await type('input[autocomplete=given-name]', 'Анна')
  await page.waitForURL('**/c/news_room')
  await talvek.quit()

  const again = await open({ userData: talvek.userData })
  await again.getByTestId('desktop-conversation-sidebar').waitFor()
  // The link has been used up: a start without one leads to the chats, not to the news room again.
  expect(new URL(again.url()).pathname).toMatch(/^\/chat/)

  // One that comes while a sheet is open can be used, and the sheet is there afterwards.
  const create = again.getByTestId('desktop-sidebar-heading').getByRole('button')
  await create.click()
  await again.getByRole('dialog').waitFor()
  // A second start on the same userData hands its link to the running window and exits, which is
  // why the change of address is awaited in the first one.
  await startShell({ main, userData: talvek.userData, args: ['talvek://c/news_room'] }).exited
  await again.waitForURL('**/c/news_room')
  await again.getByRole('button', { name: 'Назад' }).click()
  await again.getByRole('dialog').waitFor()
  await again.keyboard.press('Escape')
  await again.getByRole('dialog').waitFor({ state: 'detached' })
  // The click succeeds only if nothing lies over the button any more, as Playwright waits until
  // the element itself would receive it.
  await create.click()
})

test('a sheet is left by key, by a press beside it and by a drag; the focus returns to where it was', async () => {
  const page = await open()
  await go('/_widgets')
  const opener = page.getByRole('button', { name: 'Action sheet' })
  const sheet = page.getByRole('dialog', { name: 'Книжный клуб' })
  const focused = () => page.evaluate(() => document.activeElement?.textContent)

  await opener.focus()
  await page.keyboard.press('Enter')
  const told = () => page.locator('output').textContent()
  await expect.poll(told).toBe('shown')
  const stops = new Set<string | null | undefined>()
  // Ten presses go round the five stops twice. A focus that slipped behind the sheet would add a
  // sixth text to the set.
  for (let tab = 0; tab < 10; tab++) {
    await page.keyboard.press('Tab')
    stops.add(await focused())
  }
  expect(stops.size).toBe(5) // the handle, three actions, the way out; nothing behind the sheet
  await page.keyboard.press('Escape')
  await sheet.waitFor({ state: 'detached' })
  expect(await focused()).toBe('Action sheet')
  await expect.poll(told).toBe('shown, gone')

  await opener.click()
  // A point near the corner of the window, outside the sheet.
  await page.mouse.click(20, 20)
  await sheet.waitFor({ state: 'detached' })

  /** Takes the sheet by its handle; answers whether it stayed. */
  async function drag(down: number, sideways = 0) {
    await opener.click()
    const handle = (await page.getByRole('button', { name: 'Закрыть панель' }).boundingBox())!
    const [x, y] = [handle.x + handle.width / 2, handle.y + 5]
    await page.mouse.move(x, y)
    await page.mouse.down()
    // The first 12 pixels go straight down, so even a drag that veers sideways begins as a pull on
    // the sheet. The full distance counts from the press: drag(70) has 58 left for the next move.
    await page.mouse.move(x, y + 12)
    await page.mouse.move(x + sideways, y + down, { steps: 5 })
    await page.waitForTimeout(100) // held still: no flick
    await page.mouse.up()
    // Out of the window or back in its place: until then it is still moving, however slow the machine.
    await page.waitForFunction(() => {
      // Written out again because this function runs in the page, where the test's variables don't
      // exist.
      const handle = 'button[aria-label="Закрыть панель"]'
      const panel = document.querySelector<HTMLElement>(`dialog :has(> * > ${handle})`)
      // At rest means gone from the page, or without an offset and a running animation.
      return !panel || (!panel.style.translate && !panel.getAnimations().length)
    })
    const stayed = await sheet.isVisible()
    // Either way no sheet is left open, so the next drag can start with the opener.
    if (stayed) await page.keyboard.press('Escape')
    await sheet.waitFor({ state: 'detached' })
    return stayed
  }
  // The limit for this sheet lies between 60 and 70 pixels. With 90 sideways, 70 down no longer
  // counts as pulling it away.
  expect(await drag(70)).toBe(false)
  expect(await drag(60)).toBe(true)
  expect(await drag(70, 90)).toBe(true)
})

test('a screen with words that nobody has saved asks before it is left', async () => {
  const page = await open()
  await go('/_widgets')
  await page.getByRole('button', { name: 'Editor', exact: true }).click()
  await page.locator('textarea:focus').fill('Половина')
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  // Staying has to come first, since leaving ends on another screen. The address check at the top
  // of the second round proves that the first answer kept the page.
  for (const answer of ['Остаться', 'Уйти']) {
    expect(new URL(page.url()).pathname).toBe('/_widgets')
    await page.getByRole('button', { name: 'Leave' }).click()
    await page.getByRole('alertdialog').getByRole('button', { name: answer }).click()
    await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  }
  await page.locator('input[autocomplete=username]').waitFor()
})
