// A second computer for one person: let in by a code, at home in every chat, and sent away again.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'

import { takePicture } from './pictures.ts'
import { openWorld, register, type World } from './world.ts'

/**
 * The tests tell one story and have to run in order, since they share the world and its people and
 * each takes up the windows, chats and passwords the last one left. Anna registers and lets the
 * laptop in, the laptop starts a chat of its own and is signed out, and then a newcomer signs in
 * with nothing but the password. The helpers drive the Russian screens, while kept looks past the
 * screen at what lies on disk.
 */
const ANNA = { login: 'anna2026', password: 'anna-password', name: 'Анна' }
const BORIS = { login: 'bear', password: 'boris-password', name: 'Борис' }
const PATIENCE = { timeout: 30_000 }
const russian = { env: { LANGUAGE: 'ru' } }

let world: World
let anna: Person
let laptop: Person
let boris: Person
let newcomer: Person
/**
 * Once a test fails, the later ones would only fail on windows that were never opened, so they are
 * skipped.
 */
let hasBrokenOff = false
beforeAll(async () => void (world = await openWorld()))
afterAll(() => world.close())
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
// The ||= keeps the flag up for the rest of the run, whatever state a later test ends in.
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

type Person = Awaited<ReturnType<World['openPerson']>>

const message = (page: Page, text: string) => page.locator('[data-bubble]', { hasText: text })
/**
 * The search stays in the sidebar because an open group has a button with its title in the header
 * too.
 */
const chat = (page: Page, title: string) =>
  page.getByTestId('desktop-conversation-sidebar').getByRole('button', { name: title, exact: true })

/**
 * Returns when the message is marked as sent. Either mark will do, because a quick recipient can
 * turn the first into the second before anybody looks.
 */
async function write(page: Page, text: string) {
  await page.locator('textarea:visible').fill(text)
  await page.keyboard.press('Enter')
  await message(page, text)
    .getByLabel('Отправлено')
    .or(message(page, text).getByLabel('Доставлено'))
    .waitFor()
}

/**
 * Boris has to be registered by now, as he is found by his login. The header shows the title at
 * the end, so write can follow at once.
 */
async function beginGroup(page: Page, title: string) {
  await page.getByRole('button', { name: 'Создать', exact: true }).click()
  await page.getByRole('button', { name: 'Создать группу' }).click()
  await page.getByPlaceholder('Например, Наша команда').fill(title)
  await page.getByPlaceholder('Введите идентификатор').fill(BORIS.login)
  await page.getByRole('checkbox', { name: `@${BORIS.login}` }).click()
  await page.getByRole('button', { name: 'Готово' }).click()
  await page.locator('header').getByRole('button', { name: title }).waitFor()
}

/**
 * Takes the password from the caller because the last test changes it. It doesn't wait for the
 * result; callers wait for a chat to appear.
 */
async function signIn(page: Page, password: string) {
  await page.getByRole('button', { name: 'Войти', exact: true }).click()
  await page.locator('input[autocomplete=username]').fill(ANNA.login)
  await page.locator('input[autocomplete=current-password]').fill(password)
  await page.keyboard.press('Enter')
}

/** What a computer keeps of the people who use it: names of secrets, and folders of chats and files. */
function kept({ userData }: Person) {
  // Reads the disk afresh at each call. A missing or half-written file makes it throw, which the
  // polls around it take as a reason to try again.
  const folder = join(userData, 'talvek')
  const secrets = JSON.parse(readFileSync(join(folder, 'secure-store.json'), 'utf8')) as object
  return { secrets: Object.keys(secrets), caches: readdirSync(join(folder, 'local-cache-v1')) }
}

test('a code brings every chat to a second computer', async () => {
  ;[anna, boris, laptop] = await Promise.all(
    ['anna', 'boris', 'laptop'].map((name) => world.openPerson(name, russian)),
  )
  await Promise.all([register(anna.page, ANNA), register(boris.page, BORIS)])
  // Group and message are there before the laptop is, so finding them on it later proves that
  // earlier chats can be read too.
  await beginGroup(anna.page, 'Дача')
  await write(anna.page, 'Ключ под ковриком')

  await anna.page.getByRole('button', { name: 'Профиль', exact: true }).click()
  await anna.page.getByRole('button', { name: 'Подключить компьютер' }).click()
  const code = await anna.page.getByRole('button', { name: 'Скопировать код' }).innerText()

  await laptop.page.getByRole('button', { name: 'Войти через другое устройство' }).click()
  // Picks three groups of four out of the button's text, so "AB12 CD34 EF56" would be typed as
  // "ab12 cd34 ef56". \w passes over Cyrillic letters, and the small letters show that case
  // doesn't matter.
  await laptop.page.getByLabel('Введите код подключения').fill(/(\w{4} ?){3}/.exec(code)![0].toLowerCase())
  await laptop.page.keyboard.press('Enter')
  await laptop.page.getByText(`@${ANNA.login}`).waitFor()
  await takePicture(laptop.page, 'waiting to be let in')
  await anna.page.getByRole('button', { name: 'Разрешить этот компьютер' }).click()
  // One of one: the group is the single chat Anna has so far.
  await anna.page.getByText('Передано ключей переписки: 1 из 1.').waitFor()

  await chat(laptop.page, 'Дача').click()
  await message(laptop.page, 'Ключ под ковриком').waitFor()
})

test('what begins there is safe with the password', async () => {
  // Listening starts before the group is made, since the answer may come while the steps below
  // still run. The thirty seconds count from here and cover those steps too.
  const isSaved = laptop.page.waitForResponse(
    (response) => response.url().includes('profile_key_backups') && response.request().method() === 'PATCH',
    PATIENCE,
  )
  await beginGroup(laptop.page, 'Баня')
  await write(laptop.page, 'Веники мои')
  // The next test signs the laptop out. Without this wait the key of the new chat might not be
  // stored yet, and the newcomer could not read it.
  await isSaved
})

test('sent away from the first computer, it is out at once and keeps nothing', async () => {
  // Anna's window has stood untouched since she let the laptop in, so its entry is still in view.
  await anna.page.getByRole('listitem').getByRole('button', { name: 'Выйти' }).click()
  await takePicture(anna.page, 'sending it away')
  await anna.page.getByRole('alertdialog').getByRole('button', { name: 'Выйти' }).click()
  await laptop.page.getByRole('button', { name: 'Создать аккаунт' }).waitFor()
  await anna.page.getByRole('listitem').waitFor({ state: 'detached' })
  await takePicture(laptop.page, 'out')
  // The screen changes before the disk has to be empty, hence the poll.
  await expect.poll(() => kept(laptop), PATIENCE).toEqual({ secrets: [], caches: [] })
})

test('the password alone opens all chats, those of the lost computer too', async () => {
  for (const { line } of [anna, boris, laptop]) line.cut() // nobody is there who could hand over a key
  newcomer = await world.openPerson('new', russian)
  const { page } = newcomer
  await signIn(page, ANNA.password)
  await chat(page, 'Дача').click()
  await message(page, 'Ключ под ковриком').waitFor()
  // This chat began on the laptop, which is signed out and cut off, so it can be read here thanks
  // to the backup awaited earlier.
  await chat(page, 'Баня').click()
  await message(page, 'Веники мои').waitFor()
})

test('a new password works at once, and whoever deletes everything leaves nothing behind', async () => {
  const { page } = newcomer
  await page.getByRole('button', { name: 'Профиль', exact: true }).click()
  await page.getByRole('button', { name: 'Изменить пароль' }).click()
  // Without exact, the label would also match the field for repeating the password, as Playwright
  // looks for parts of a label and ignores case.
  await page.getByLabel('Пароль', { exact: true }).fill('новый пароль')
  await page.getByLabel('Повторите пароль').fill('новый пароль')
  await page.keyboard.press('Enter')
  const saved = page.getByRole('alertdialog').filter({ hasText: 'Пароль сохранён' })
  await saved.waitFor()
  await takePicture(page, 'new password')
  await saved.getByRole('button').click()

  const other = await world.openPerson('other', russian)
  await signIn(other.page, 'новый пароль')
  // The second window must be fully signed in before everything is deleted, or its emptiness would
  // prove nothing.
  await chat(other.page, 'Дача').waitFor()

  await page.getByRole('button', { name: 'Удалить всё с устройства' }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Удалить всё' }).click()
  // Both have to end up empty: the window where the button was pressed, and the one that was
  // merely signed in.
  for (const each of [newcomer, other]) {
    await each.page.getByRole('button', { name: 'Создать аккаунт' }).waitFor()
    await expect.poll(() => kept(each), PATIENCE).toEqual({ secrets: [], caches: [] })
  }
})
