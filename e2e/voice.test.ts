// Speaking and listening: a recording made here is heard there, and what sounds goes on while people do other things.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { startPlayground } from '../dev/playground/index.ts'
import { takePicture } from './pictures.ts'
import { hold, openTalk, RUSSIAN, voices } from './talk.ts'
import { openWorld, type World } from './world.ts'

/**
 * Given to polls for sound and to waits on the other person's window, where a recording must first
 * travel through the service.
 */
const PATIENCE = { timeout: 30_000 }

/** From here on the page remembers its players, which stand in no document. */
const watchPlayers = (page: Page) =>
  page.evaluate(() => {
    // A set, so a player that is started again still counts once.
    const players = new Set<HTMLMediaElement>()
    const { play } = HTMLMediaElement.prototype
    // A plain function and not an arrow, because `this` has to be the element that plays. A player
    // is known only from its first play() after this, so the watch must begin before the click
    // that is to be heard.
    HTMLMediaElement.prototype.play = function () {
      players.add(this)
      return play.call(this)
    }
    // heardAt reads the set in a later evaluate, which shares no variables with this one, only the
    // page's global object.
    Object.assign(globalThis, { players })
  })

/** Where the one voice that sounds stands, in seconds; undefined in silence. */
const heardAt = async (page: Page) => {
  // Paused and muted players don't count as sounding, nor does one whose source contains
  // 'send-message'.
  const heard = await page.evaluate(() =>
    [...(globalThis as unknown as { players: Set<HTMLMediaElement> }).players]
      .filter((player) => !player.paused && !player.muted && !player.currentSrc.includes('send-message'))
      .map(({ currentTime }) => currentTime),
  )
  // Two voices at once fail here instead of one being picked; with none, heard[0] is undefined.
  expect(heard.length).toBeLessThan(2)
  return heard[0] as number | undefined
}
/**
 * A position above 0.2 shows that the sound moves: a player still at 0 doesn't pass, and neither
 * does silence.
 */
const hears = (page: Page) => expect.poll(() => heardAt(page), PATIENCE).toBeGreaterThan(0.2)

const control = (page: Page, nth: number) => voices(page).nth(nth).getByRole('button').first()

describe('in an open chat', () => {
  let playground: Awaited<ReturnType<typeof startPlayground>>
  let page: Page
  beforeAll(async () => {
    playground = await startPlayground()
    page = await playground.open({ chats: 3, messages: 200, files: true })
    await voices(page).first().waitFor()
    // Before the first click of either test, as both share this page and its set of players.
    await watchPlayers(page)
  })
  afterAll(() => playground.close())

  test('a voice sounds on while one scrolls, writes and changes the window; a drag ends in sound, then the next follows', async () => {
    await control(page, 0).click()
    await hears(page)
    // The wheel acts where the pointer is, so it goes over the page first.
    await page.mouse.move(800, 400)
    await page.mouse.wheel(0, -6000)
    await page.setViewportSize({ width: 700, height: 800 })
    await page.keyboard.type('слушаю')
    const before = await heardAt(page)
    await page.waitForTimeout(300)
    // Had the voice stopped, this would be undefined; had it stalled, it would equal `before`.
    expect(await heardAt(page)).toBeGreaterThan(before!)
    await page.setViewportSize({ width: 1240, height: 800 })

    const bars = voices(page).nth(0).getByRole('slider')
    // The rows are made anew for the other width: one may go while it is being scrolled to.
    const isReached = () =>
      bars.scrollIntoViewIfNeeded().then(
        () => true,
        () => false,
      )
    await expect.poll(isReached).toBe(true)
    // The mouse takes coordinates of the viewport, so the box is measured only after the scrolling
    // is done.
    const { x, y, width } = (await bars.boundingBox())!
    await page.mouse.move(x + width / 4, y + 15)
    await page.mouse.down()
    await page.mouse.move(x + width / 2, y + 15)
    // While the button is held, the voice is silent.
    await expect.poll(() => heardAt(page)).toBeUndefined()
    await page.waitForTimeout(500) // long enough to choose a message
    // The pointer rests at half the width, which reads as 0:06.
    expect(await voices(page).nth(0).innerText()).toContain('0:06')
    // Two widths beyond the right edge: the release falls past the end, so the first voice is over
    // and the second takes its turn.
    await page.mouse.move(x + width * 3, y + 15)
    await page.mouse.up()
    expect(await page.getByRole('button', { name: 'Отменить выбор' }).count()).toBe(0)

    await expect.poll(() => control(page, 1).getAttribute('aria-label')).toContain('паузу')
    await hears(page)
    // Leaves the shared page silent for the next test.
    await control(page, 1).click()
    await expect.poll(() => heardAt(page)).toBeUndefined()
  })

  test('whoever speaks hears nobody, and a chat that is left is silent', async () => {
    await control(page, 0).click()
    await hears(page)
    // The first test typed into this same page, so the field is emptied before the recording
    // starts.
    await page.getByRole('textbox', { name: 'Сообщение' }).fill('')
    await hold(page)
    expect(await heardAt(page)).toBeUndefined()
    await page.mouse.move(1200, 600)
    await page.mouse.up()

    // What was said by then waits for whoever comes back.
    await page.getByRole('button', { name: 'Профиль', exact: true }).click()
    await page.getByRole('button', { name: 'Чаты', exact: true }).click()
    await page.getByRole('button', { name: 'Отменить запись' }).click()
    // The click is part of each attempt, so one that finds silence is followed by another click.
    await expect
      .poll(() =>
        control(page, 0)
          .click()
          .then(() => heardAt(page)),
      )
      .toBeDefined()
    await page.getByRole('button', { name: 'Профиль', exact: true }).click()
    await expect.poll(() => heardAt(page)).toBeUndefined()
  })
})

describe('between two people', () => {
  let world: World
  beforeAll(async () => void (world = await openWorld()))
  afterAll(() => world.close())

  test('what one says, the other hears, also after a restart', async () => {
    const [anna, boris] = await openTalk(world)
    await boris.page.getByTestId('desktop-conversation-sidebar').getByRole('button', { name: 'Анна' }).click()
    // The button stays down until the mouse.up below; the 1.5 seconds between give a recording
    // long enough to pass the 0.2 that hears asks for.
    await hold(anna.page)
    await boris.page.getByText('записывает голосовое…').first().waitFor(PATIENCE)
    await anna.page.waitForTimeout(1500)
    await anna.page.mouse.up()
    await voices(anna.page).first().getByLabel('Отправлено').waitFor(PATIENCE)

    await voices(boris.page).first().waitFor(PATIENCE)
    await watchPlayers(boris.page)
    await control(boris.page, 0).click()
    await hears(boris.page)
    await takePicture(boris.page, 'voice')

    await anna.quit()
    // The same name brings back the same computer with its data, but in a new page, which needs
    // its own watch.
    const again = await world.openPerson('anna', RUSSIAN)
    await voices(again.page).first().waitFor(PATIENCE)
    await watchPlayers(again.page)
    await control(again.page, 0).click()
    await hears(again.page)
  })
})
