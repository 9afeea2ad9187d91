/*
 * Sends a sticker from one person to another through two real windows, while a half-written
 * message waits in the field. Both sides must end up with the loaded picture, and the draft must
 * be untouched.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { takePicture } from './pictures.ts'
import { openTalk } from './talk.ts'
import { openWorld, type World } from './world.ts'

let world: World
beforeAll(async () => void (world = await openWorld()))
afterAll(() => world.close())

test('a sticker is found in any language, sent with one press beside what is being written, and seen there', async () => {
  const [anna, boris] = await openTalk(world)
  const field = anna.page.getByRole('textbox', { name: 'Сообщение' })
  await field.fill('Я ещё пишу')
  await anna.page.getByRole('button', { name: 'Открыть эмодзи' }).click()
  await anna.page.getByRole('tab', { name: 'Стикеры', exact: true }).click()
  await anna.page.getByRole('button', { name: 'Поиск стикеров' }).click()
  // The word is Russian and the sticker found is labelled in English, which is the point of the
  // search.
  await anna.page.keyboard.type('привет')
  await anna.page.getByRole('button', { name: '🍕 Hello wave' }).click()

  await boris.page.getByTestId('desktop-conversation-sidebar').getByRole('button', { name: 'Анна' }).click()
  for (const { page } of [anna, boris]) {
    // The inner image has a natural width of 0 until its file has loaded, so 256 proves that the
    // picture itself came.
    const picture = page.getByRole('article').getByRole('img', { name: 'Стикер' }).locator('img')
    await expect
      .poll(() => picture.evaluate((element: HTMLImageElement) => element.naturalWidth), { timeout: 30_000 })
      .toBe(256)
  }
  expect(await field.inputValue()).toBe('Я ещё пишу')
  await takePicture(boris.page, 'a-sticker')
})
