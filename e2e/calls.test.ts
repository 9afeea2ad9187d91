// Two people call each other in real windows, with the camera and microphone that every machine has here.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { hears, keepConnections, received, sees } from './hearing.ts'
import { openRelay } from './relay.ts'
import { openTalk, RUSSIAN } from './talk.ts'
import { openWorld, type World } from './world.ts'

/**
 * One pair of people goes through all tests in order. Each test has to leave no call running, and
 * the one that makes Anna quit must stay last, since her first window is gone after it.
 */
let relay: Awaited<ReturnType<typeof openRelay>>
let world: World
let anna: Page
let boris: Page
let annaWindow: Awaited<ReturnType<typeof openTalk>>[0]
let borisWindow: Awaited<ReturnType<typeof openTalk>>[1]
beforeAll(async () => {
  relay = await openRelay()
  // The relay's settings have to be in the environment before the world opens, so the relay is
  // started first.
  for (const [name, value] of Object.entries(relay.settings)) vi.stubEnv(name, value)
  world = await openWorld()
  const windows = await openTalk(world)
  ;[anna, boris] = windows.map(({ page }) => page)
  ;[annaWindow, borisWindow] = windows
  await anna.locator('textarea:focus').fill('Позвоню?')
  await anna.keyboard.press('Enter')
  await boris.getByText('Позвоню?').first().waitFor()
  for (const page of [anna, boris]) {
    // Comes before the reload, so each page starts anew with it in place. The text field is
    // awaited because the tests press buttons of the chat at once.
    await keepConnections(page, true)
    await page.reload()
    await page.locator('textarea').waitFor()
  }
})
afterAll(async () => {
  // The world goes first, so the relay outlives whatever may still be using it.
  await world.close()
  relay.close()
})

test('two behind strict routers hear each other, also after the net was away and after a reload; hanging up ends it for both', async () => {
  await anna.getByRole('button', { name: 'Начать аудиозвонок' }).click()
  await boris.getByRole('button', { name: 'Принять' }).click()
  // Sound can pass one way only, so both sides are asked, here and after each disturbance.
  await Promise.all([hears(anna), hears(boris)])

  await anna.getByRole('button', { name: 'Вернуться в чат' }).click()
  await anna.locator('textarea').fill('Слышно?')
  await anna.keyboard.press('Enter')
  await anna.getByRole('feed').getByText('Слышно?').waitFor()

  const searching = [anna, boris].map((page) => page.getByText('Восстанавливаем соединение…'))
  relay.pause()
  // Both have to notice the loss before the relay resumes. Otherwise the wait for the words to
  // vanish would pass at once, because they had never appeared, and the recovery would go
  // untested.
  await Promise.all(searching.map((words) => words.waitFor()))
  relay.resume()
  await Promise.all(searching.map((words) => words.waitFor({ state: 'detached' })))
  await Promise.all([hears(anna), hears(boris)])

  // Nobody presses anything after the reload: Boris's page has to find its way back into the
  // running call by itself.
  await boris.reload()
  await Promise.all([hears(anna), hears(boris)])

  await boris.getByRole('button', { name: 'Завершить' }).click()
  for (const page of [anna, boris])
    await page
      .getByRole('feed')
      .getByText(/звонок/i)
      .first()
      .waitFor()
  // Entries of zero are dropped, so [0, 0] counts as silence just like an empty list. The poll
  // gives the sound up to 20 seconds to stop after the call has ended.
  const sounds = async () => (await received(anna, 'audio')).filter(Boolean)
  await expect.poll(sounds, { timeout: 20_000 }).toEqual([])
})

test('a video call shows each the other, and a name in place of whose camera is off', async () => {
  await boris.getByRole('button', { name: 'Начать видеозвонок' }).click()
  await anna.getByRole('button', { name: 'Принять' }).click()
  await Promise.all([sees(anna), sees(boris)])
  // Searched only in the dialog of the call, because Anna's name may stand elsewhere on the page
  // as well. It has to appear when her camera goes off and vanish when it is on again.
  const name = boris.getByRole('dialog').getByText('Анна')
  await anna.getByRole('button', { name: 'Камера', exact: true }).click()
  await name.waitFor()
  await anna.getByRole('button', { name: 'Включить камеру' }).click()
  await name.waitFor({ state: 'detached' })
  await anna.getByRole('button', { name: 'Завершить' }).click()
  // Anna hangs up, and Boris's side has to follow without a press. The wait also makes sure that
  // the next test starts with no call open.
  await boris.getByRole('button', { name: 'Завершить' }).waitFor({ state: 'detached' })
})

test('a hidden window tells who calls and who was missed; they are called back from the list of calls', async () => {
  const notices = async () => (await borisWindow.notices()).map(({ title, body }) => `${title}: ${body}`)
  // Exactly one notice may stand at a time: the missed call has to take the place of the incoming
  // one, not join it.
  const told = (notice: string) => expect.poll(notices, { timeout: 20_000 }).toEqual([notice])
  // Closing only hides the window: the same page is used again below, once the click on the notice
  // has been made.
  await borisWindow.close()
  await anna.getByRole('button', { name: 'Начать аудиозвонок' }).click()
  await told('Анна: Входящий аудиозвонок')
  await anna.getByRole('button', { name: 'Завершить' }).click()
  await told('Talvek: Пропущенный звонок')
  await borisWindow.clickNotice(0)

  await boris.getByRole('button', { name: 'Звонки', exact: true }).click()
  await boris.getByRole('button', { name: 'Перезвонить: Анна' }).first().click()
  await anna.getByRole('button', { name: 'Отклонить' }).click()
  await boris.getByText('Звонок отклонён').first().waitFor()
})

test('whoever quits in a call has hung up: the other neither rings on nor waits', async () => {
  // Two cases in one test: Anna quits first while it still rings at Boris's, then in the middle of
  // a call. In both, the button on his screen has to go within ten seconds.
  await anna.getByRole('button', { name: 'Начать аудиозвонок' }).click()
  await boris.getByRole('button', { name: 'Принять' }).waitFor()
  await annaWindow.quit()
  await boris.getByRole('button', { name: 'Принять' }).waitFor({ state: 'detached', timeout: 10_000 })

  // Quitting has ended the first window, so a new one is opened for the same person. She is still
  // signed in, and her chat with Boris is in the list.
  const { page, quit } = await world.openPerson('anna', RUSSIAN)
  await page.getByText('Борис').first().click()
  await page.getByRole('button', { name: 'Начать аудиозвонок' }).click()
  await boris.getByRole('button', { name: 'Принять' }).click()
  // Waits until sound really arrives; otherwise quitting might still hit a call that is only being
  // set up, which is the case already tried above.
  await hears(boris)
  await quit()
  await boris.getByRole('button', { name: 'Завершить' }).waitFor({ state: 'detached', timeout: 10_000 })
})
