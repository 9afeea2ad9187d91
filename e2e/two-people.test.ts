// What Talvek is for: two people find each other and talk, whatever happens to windows, lines and computers. One
// story; each test goes on where the one before ended.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { openHistory } from './history.ts'
import { takePicture } from './pictures.ts'
import { openWorld, register, type World } from './world.ts'

const ANNA = { login: 'anna2026', password: 'anna-password', name: 'Анна' }
const BORIS = { login: 'bear', password: 'boris-password', name: 'Борис' }
const PATIENCE = { timeout: 30_000 }

/**
 * Opened once and used by the whole story. Anna and Boris get their windows in the first test, so
 * no later test can run alone.
 */
let world: World
let anna: Person
let boris: Person
let hasBrokenOff = false
// `void` keeps the assigned value from being returned, because vitest treats a function that is
// returned from this hook as a teardown.
beforeAll(async () => void (world = await openWorld()))
afterAll(() => world.close())
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
// One failure sets the flag for good, and the hook above then skips whatever follows. Without it
// each later test would fail too, for want of a state that was never reached, and hide the first
// cause.
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

type Person = Awaited<ReturnType<World['openPerson']>>

const feed = (page: Page) => page.getByRole('feed')
/**
 * `hasText` matches a part of the text and ignores case. "Сообщение 15" would find many bubbles of
 * the long history, but "Сообщение 1500" finds one.
 */
const message = (page: Page, text: string) => feed(page).locator('[data-bubble]').filter({ hasText: text })
const chatWith = (page: Page, name: string) =>
  page.getByTestId('desktop-conversation-sidebar').getByRole('button', { name, exact: true })

/** An open chat waits for words: nobody has to press into the field first. */
async function write(page: Page, ...texts: string[]) {
  for (const text of texts) {
    await page.locator('textarea:focus').fill(text)
    await page.keyboard.press('Enter')
    // Each text is awaited as a bubble before the next is typed, which fixes the order of writing.
    // It says nothing about delivery: this also has to succeed while the line is cut.
    await message(page, text).waitFor()
  }
}

/** The texts that are drawn, and the uppermost of them that is in view. */
const read = (page: Page) =>
  feed(page).evaluate((list) => {
    // Only the first child of the bubble holds the text, so anything that follows it there is left
    // out of the comparison.
    const textOf = (row: Element) => row.querySelector('[data-bubble]')!.firstChild!.textContent!
    const rows = [...list.children]
    // The first row that reaches below 60 pixels counts as the top one; a row that ends at 50 is
    // passed over. In an empty list there is none, and `top` is undefined.
    const top = rows.find((row) => row.getBoundingClientRect().bottom > 60)
    return { texts: rows.map(textOf), top: top && textOf(top) }
  })
const textsOf = async (page: Page) => (await read(page)).texts

test('one finds the other and writes', async () => {
  // Only Anna starts in Russian. The next test finds Boris's buttons by their English names and
  // switches his language itself.
  const russian = { env: { LANGUAGE: 'ru' } }
  ;[anna, boris] = await Promise.all([world.openPerson('anna', russian), world.openPerson('boris')])
  await takePicture(anna.page, 'welcome')
  // Both must be registered before the search, or there would be no login to find.
  await Promise.all([register(anna.page, ANNA), register(boris.page, BORIS)])
  await takePicture(anna.page, 'registered')

  await anna.page.getByRole('button', { name: 'Найти своих' }).click()
  await anna.page.locator('input:focus').fill(BORIS.login)
  const found = anna.page.getByTestId('desktop-people-panel').getByRole('listitem')
  await found.waitFor()
  await takePicture(anna.page, 'found')
  await found.getByRole('button').click()
  await write(anna.page, 'Привет!')
  await takePicture(anna.page, 'written')
  await message(boris.page, 'Привет!').waitFor()
  await takePicture(boris.page, 'received')
})

test('a closed window tells of a message, and a press on the notice opens the chat', async () => {
  const { page } = boris
  await page.getByRole('button', { name: 'Profile' }).click()
  await page.getByRole('radio', { name: 'Dark' }).click()
  await page.getByRole('button', { name: 'English' }).click()
  await takePicture(page, 'languages')
  await page.getByRole('radio', { name: 'Русский' }).click()
  // The Russian heading shows that the change of language has arrived; the locators from here on
  // are in Russian.
  await page.getByRole('heading', { name: 'Профиль' }).waitFor()
  await takePicture(page, 'dark and Russian')

  // He was in the middle of a sentence there, and has gone to look at who writes.
  await page.getByRole('button', { name: 'Чаты', exact: true }).click()
  await page.locator('textarea').fill('Я как раз')
  await page.getByRole('button', { name: `Открыть профиль собеседника: ${ANNA.name}` }).click()
  await page.waitForURL('**/profile/**')
  await boris.close()
  // A mark in the memory of the page. A reload would wipe it, so finding it later shows that the
  // window was hidden and shown again with the same page in it.
  await page.evaluate(() => Object.assign(globalThis, { isSamePage: true }))

  await write(anna.page, 'Ты здесь?')
  // `toMatchObject` compares the length of an array as well, so a second notice for the same
  // message would fail here.
  await expect.poll(() => boris.notices(), PATIENCE).toMatchObject([{ title: ANNA.name, body: 'Ты здесь?' }])
  await boris.clickNotice(0)
  await message(page, 'Ты здесь?').waitFor()
  expect(await boris.isShown()).toBe(true)
  expect(await page.evaluate(() => 'isSamePage' in globalThis)).toBe(true) // a reload would end a call
  await page.waitForURL('**/chat/**')
  // The half sentence typed before he went to the profile must still be in the field.
  expect(await page.locator('textarea:visible').inputValue()).toBe('Я как раз')
  await takePicture(page, 'opened by the notice')

  await write(page, 'Здесь!')
  await message(anna.page, 'Здесь!').waitFor()
  // "Прочитано" is awaited on Anna's side, so it covers the way back as well: Boris's window has
  // to report that he saw the message.
  await message(anna.page, 'Ты здесь?').getByLabel('Прочитано').waitFor()
  await takePicture(anna.page, 'read and answered')

  // Collects every address the page passes through while it reloads. A detour by the list of chats
  // would add a second one to the set.
  const addresses = new Set<string>([page.url()])
  page.on('framenavigated', (frame) => addresses.add(frame.url()))
  await page.reload()
  await message(page, 'Здесь!').waitFor()
  expect(addresses.size).toBe(1) // not by way of the list
})

test('what is written without a line arrives once and in order', async () => {
  boris.line.cut()
  await write(boris.page, 'Раз', 'Два', 'Три')
  await takePicture(boris.page, 'without a line')
  await write(anna.page, 'Алло?')
  boris.line.mend()

  // "Алло?" stands before "Раз" although it was written later: it reached the service while
  // Boris's three were still waiting for a line. Comparing whole lists also catches a message that
  // arrives twice.
  const all = ['Привет!', 'Ты здесь?', 'Здесь!', 'Алло?', 'Раз', 'Два', 'Три']
  await expect.poll(() => textsOf(anna.page), PATIENCE).toEqual(all)
  await expect.poll(() => textsOf(boris.page), PATIENCE).toEqual(all)
  await takePicture(boris.page, 'back')
})

test('a password brings the whole history to another computer', async () => {
  // The last part of the path is the id of the chat: "/chat/abc" gives "abc".
  const conversationId = new URL(anna.page.url()).pathname.split('/').at(-1)!
  const begun = await textsOf(anna.page)
  const history = await openHistory(world.service, conversationId, [ANNA, BORIS])
  // Both are gone before the 1500 messages are written, so their computers keep only the short
  // chat. `begun` had to be read before this, from a page that was still open.
  await Promise.all([anna.quit(), boris.quit()])
  const texts = Array.from({ length: 1500 }, (_, index) => `Сообщение ${index + 1}`)
  await history.write(texts)

  const laptop = await world.openPerson('laptop', { env: { LANGUAGE: 'ru' } })
  const { page } = laptop
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
  await page.locator('input[autocomplete=username]').fill(ANNA.login)
  await page.locator('input[autocomplete=current-password]').fill(ANNA.password)
  await page.keyboard.press('Enter')
  await message(page, texts.at(-1)!).waitFor()
  await takePicture(page, 'another computer')

  await feed(page).hover()
  const all = [...begun, ...texts]
  const seen = new Set<string>()
  const places: number[] = []
  // Scrolls up until the very first text is at the top. `places` starts empty, so the loop runs at
  // least once. Positions are looked up by text, which works because no two texts are alike; a
  // text that is not in `all` gives -1, and that spoils the order checked below once 0 follows it.
  while (places.at(-1) !== 0) {
    await page.mouse.wheel(0, -1500)
    const { texts, top } = await read(page)
    for (const text of texts) seen.add(text)
    places.push(all.indexOf(top!))
  }
  // Equal sets mean that no message was skipped on the way up and that nothing unexpected was
  // drawn.
  expect(seen).toEqual(new Set(all))
  expect(places).toEqual(places.toSorted((a, b) => b - a)) // nothing jumps back while one scrolls up
  await message(page, 'Ты здесь?').getByLabel('Прочитано').waitFor()
  await takePicture(page, 'first message')

  await page.getByRole('button', { name: 'К последнему сообщению' }).click()
  await message(page, texts.at(-1)!).waitFor()
  await laptop.quit()
  // The line stays cut, so the laptop also starts without the service in the next test.
  laptop.line.cut()
})

test('without the service everybody still has their chats', async () => {
  anna.line.cut()
  boris.line.cut()
  // The same names as before bring back the same computers, each with what it had stored. No
  // language is given this time.
  const check = async (computer: string, friend: string, text: string) => {
    const { page } = await world.openPerson(computer)
    await message(page, text).waitFor()
    await chatWith(page, friend).waitFor()
    await takePicture(page, `${computer} without the service`)
    return page
  }
  const [, page] = await Promise.all([
    check('anna', BORIS.name, 'Здесь!'),
    check('boris', ANNA.name, 'Здесь!'),
    check('laptop', BORIS.name, 'Сообщение 1500'),
  ])
  // This page is Boris's, the second of the three. Dark and Russian were his choices in the second
  // test, and here they must come from his own computer.
  const look = await page.evaluate(() => [document.documentElement.className, document.documentElement.lang])
  expect(look).toEqual(['dark', 'ru'])
})
