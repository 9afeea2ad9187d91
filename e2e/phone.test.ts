// Talvek by phone: a first profile from a text, a second computer that the first one lets in, a third with the password.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { takePicture } from './pictures.ts'
import { openWorld, type World } from './world.ts'

/**
 * Takes one phone number through three computers: the first registers with it, the second is let
 * in by the first, the third gets in with the password. The tests build on each other: `anna` is
 * set in the first and her window stays open to be asked in the second, and the message written at
 * the end of the first is what both later computers must be able to read. PHONE is the number she
 * registers with, without its spaces and brackets.
 */
const PHONE = '+79005550142'
const PASSWORD = 'Пароль из десяти'

type Person = Awaited<ReturnType<World['openPerson']>>

let world: World
let anna: Person
beforeAll(async () => void (world = await openWorld({ switches: ['PHONE_AUTH_ENABLED'] })))
afterAll(() => world.close())

const open = (name: string) => world.openPerson(name, { env: { LANGUAGE: 'ru' } })
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()
const chat = (page: Page, title: string) =>
  page.getByTestId('desktop-conversation-sidebar').getByRole('button', { name: title, exact: true })

/** Types the number, and sends from the phone what the screen says. */
async function enterBy(page: Page, phone: string) {
  await page.getByRole('textbox', { name: 'Номер с кодом страны' }).fill(phone)
  await takePicture(page, 'number')
  await page.keyboard.press('Enter')
  const message = await page.getByText(/^TALVEK /).innerText()
  await takePicture(page, 'text to send')
  // The service gets the number as a phone network would give it, with plus and digits alone: '+7
  // 900 555-01-17' becomes '+79005550117'.
  await world.service.receiveText(phone.replaceAll(/[^+\d]/g, ''), message)
}

async function write(page: Page, text: string) {
  await page.locator('#ruvo-composer-input').fill(text)
  await page.keyboard.press('Enter')
  // Returns once the bubble is marked as sent; the next tests look for this message on other
  // computers.
  await page.locator('[data-bubble]', { hasText: text }).getByLabel('Отправлено').waitFor()
}

test('a text from the phone opens a new profile, with a password or without', async () => {
  const [first, second] = await Promise.all([open('anna'), open('boris')])
  anna = first
  const { page } = anna
  // Boris has to be finished first, because Anna looks him up by name at the end of her own
  // registration.
  await enterBy(second.page, '+7 900 555-01-17')
  await second.page.getByLabel('Ваше имя').fill('Борис')
  await press(second.page, 'Продолжить без пароля')
  await press(second.page, 'Перейти к чатам')
  await second.page.getByTestId('desktop-conversation-sidebar').waitFor()

  await enterBy(page, '+7 (900) 555-01-42')
  await page.getByLabel('Ваше имя').fill('Анна')
  await page.getByLabel('Пароль (от 8 символов)').fill(PASSWORD)
  await page.getByLabel('Повторите пароль').fill(PASSWORD)
  await takePicture(page, 'name and password')
  await press(page, 'Продолжить')
  await page.getByRole('switch', { name: 'Разрешить находить меня' }).click()
  await page.getByRole('switch', { name: 'Разрешить находить меня', checked: true }).waitFor()
  await takePicture(page, 'people by number')
  await press(page, 'Перейти к чатам')

  await press(page, 'Найти своих')
  await page.getByRole('textbox', { name: 'Имя или логин' }).fill('Бор')
  await page.getByTestId('desktop-people-panel').getByRole('listitem').getByRole('button').click()
  await write(page, 'Ключ под ковриком')
})

test('the first computer lets a second one in, but not because somebody was typing', async () => {
  const laptop = await open('laptop')
  const question = anna.page.getByRole('alertdialog', { name: 'Это вы входите?' })
  await chat(anna.page, 'Борис').click()
  await anna.page.locator('#ruvo-composer-input').focus()

  await enterBy(laptop.page, PHONE)
  const code = /Код для сравнения: (\w{6})/
  const shown = await laptop.page.getByText(code).innerText()
  // Keeps typing spaces until the question shows up, so that it appears under the hands of
  // somebody in the middle of a text.
  while (!(await question.isVisible())) await anna.page.keyboard.press('Space', { delay: 20 })
  // Keys that come right after the question must not answer it. The same three follow once its
  // button is enabled, and the question must still stand there after those, too.
  for (const key of ['Enter', 'Space', 'Enter']) await anna.page.keyboard.press(key)
  await anna.page.getByRole('button', { name: 'Разрешить', disabled: false }).waitFor()
  for (const key of ['Enter', 'Space', 'Enter']) await anna.page.keyboard.press(key)
  // Both screens show the same six characters: group 1 of the pattern takes them from the laptop's
  // text.
  expect(await question.innerText()).toContain(code.exec(shown)![1])
  await takePicture(anna.page, 'is it you')
  await takePicture(laptop.page, 'waiting to be let in')

  await press(anna.page, 'Разрешить')
  await chat(laptop.page, 'Борис').click()
  // Reading an older message proves more than the sign-in: the laptop has got what it needs to
  // open the chat's history.
  await laptop.page.locator('[data-bubble]', { hasText: 'Ключ под ковриком' }).waitFor()
  await question.waitFor({ state: 'detached' })
})

test('where nobody can be asked, the password opens the chats', async () => {
  const { page } = await open('third')
  await enterBy(page, PHONE)
  // Exact, because by default a label matches by part of its text, and longer labels also begin
  // with this word.
  await page.getByLabel('Пароль', { exact: true }).fill(PASSWORD)
  await takePicture(page, 'password')
  await press(page, 'Продолжить')
  await chat(page, 'Борис').click()
  await page.locator('[data-bubble]', { hasText: 'Ключ под ковриком' }).waitFor()
})
