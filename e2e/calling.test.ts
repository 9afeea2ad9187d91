// What people see of calls, on a real page with made-up people: no key or second press does what nobody meant.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { startPlayground } from '../dev/playground/index.ts'
import type { CallMediaKind, Calls } from '../src/calls/index.ts'

/**
 * The playground is shared, but each test gets a page of its own with 40 messages and calls, so
 * these tests need no order and leave nothing to each other.
 */
let playground: Awaited<ReturnType<typeof startPlayground>>
let page: Page
beforeAll(async () => void (playground = await startPlayground()))
afterAll(() => playground.close())
beforeEach(async () => void (page = await playground.open({ messages: 40, calls: true })))
afterEach(() => page.close())

/**
 * The part of the page's global calls object that the tests touch. The type is a promise to the
 * checker only: if the page names things differently, the calls below fail when they run.
 */
type Made = { calls: Pick<Calls, 'store'> & { ring: (kind?: CallMediaKind) => void } }
const ring = (kind?: CallMediaKind) =>
  page.evaluate((wanted) => (globalThis as unknown as Made).calls.ring(wanted), kind)
/**
 * Picks three plain values inside the page, because only what can be serialized comes back from
 * evaluate.
 */
const state = () =>
  page.evaluate(() => {
    const { phase, minimized, speaker } = (globalThis as unknown as Made).calls.store.getState()
    return { phase, minimized, speaker }
  })
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true })

test('whoever is typing when it rings answers, refuses and switches nothing; a double press answers once', async () => {
  await page.getByRole('textbox', { name: 'Сообщение' }).pressSequentially('Сейчас')
  await ring()
  await button('Принять').waitFor()
  // The keys go to whatever has the focus. Had the ringing call taken it from the text field,
  // Space or Enter would press one of its buttons, and the state below would differ.
  for (const key of ['Space', 'Enter', 'a']) await page.keyboard.press(key)
  expect(await state()).toEqual({ phase: 'incoming', minimized: false, speaker: false })

  // The first press may put another button under the pointer, and the second must not land there,
  // for instance to end the call.
  await button('Принять').dblclick()
  expect((await state()).phase).toBe('active')
})

test('whoever goes back to the chat sends what stands there with the next key, pictures or not', async () => {
  const field = page.getByRole('textbox', { name: 'Сообщение' })
  await field.fill('Сейчас')
  await ring('video')
  await button('Принять').click()
  await button('Вернуться в чат').click()
  await page.keyboard.press('Enter')
  // The field is empty only if the focus came back to it with the words still there, so that Enter
  // sent them.
  expect(await field.inputValue()).toBe('')
})

test('the small panel rests at the nearer side, and moving it doesn’t open the call', async () => {
  await ring()
  await button('Принять').click()
  await button('Вернуться в чат').click()
  const panel = button('Вернуться к звонку')
  const home = (await panel.boundingBox())!
  await page.mouse.move(home.x + 60, home.y + 30)
  await page.mouse.down()
  await page.mouse.move(300, 400, { steps: 4 })
  await page.mouse.up()
  // The pointer lets go at 300, far from 13, so the poll waits until the panel has moved to the
  // left side by itself.
  await expect.poll(async () => Math.round((await panel.boundingBox())!.x)).toBe(13)
  // Letting go of a dragged button can count as a click, which would open the call. It has to stay
  // small.
  expect((await state()).minimized).toBe(true)

  // The panel was dropped at a height of about 400, which a window of 300 no longer has. It must
  // move up into sight, or the click that follows couldn't reach it.
  await page.setViewportSize({ width: 1000, height: 300 })
  await expect.poll(async () => (await panel.boundingBox())!.y).toBeLessThan(230)
  await panel.click()
  expect((await state()).minimized).toBe(false)
  await button('Завершить').click()
  expect((await state()).phase).toBe('idle')
})

test('calls of a chat are chosen, deleted and begun again; those of all chats have a screen with a way back', async () => {
  const calls = page.locator('[data-message^="call-history"]')
  await calls.last().getByRole('button').click({ button: 'right' })
  // Counted before anything is deleted. The right click has already chosen the last call, so
  // ticking the one before makes two, and count − 2 have to remain.
  const count = await calls.count()
  await page.getByRole('checkbox').nth(-2).click()
  await page.getByText('Выбрано: 2').waitFor()
  await button('Удалить').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Удалить' }).click()
  await expect.poll(() => calls.count()).toBe(count - 2)

  await button('Звонки').click()
  await button(/^Перезвонить: Лена Соколова$/)
    .first()
    .click()
  await page.getByRole('dialog', { name: 'Лена Соколова' }).waitFor()
  await button('Завершить').click()
  await button('Назад').click()
  // The locator is looked up anew at each use, so this is the last call now in the chat, not one
  // of the deleted. Pressing it starts a call with this chat's person, no longer with Лена.
  await calls.last().getByRole('button').click()
  await page.getByRole('dialog', { name: 'Марина Ветрова' }).waitFor()
})
