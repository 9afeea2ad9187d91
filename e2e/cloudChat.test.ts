// The chat with a channel on a real page, with a made-up one: what moves and what stays.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startPlayground } from '../dev/playground/index.ts'
import type { Cloud } from '../src/cloud/index.ts'

/**
 * The first three tests go on in one page, with the posts and drafts the earlier ones left there.
 * The last opens its own, because it changes what the cloud answers.
 */
let playground: Awaited<ReturnType<typeof startPlayground>>
let page: Page
beforeAll(async () => {
  playground = await startPlayground()
  page = await playground.open({ cloud: 'full' })
  await page.getByRole('button', { name: 'Дом на Речной, 14' }).click()
})
afterAll(() => playground.close())

/**
 * Exact, because '30. Показания…' is also a part of '130. Показания…', and of two matches neither
 * could be used.
 */
const post = (text: string) => page.getByText(text, { exact: true })
const place = (text: string) => post(text).evaluate((row) => Math.round(row.getBoundingClientRect().top))

/** As another administrator writes it: the chat learns of it when it asks again. */
async function publish(text: string) {
  await page.evaluate(async (text) => {
    const { cloud } = globalThis as unknown as { cloud: Cloud }
    // The open channel is the one written to: its id is the last part of the address.
    const chat_id = location.pathname.split('/').at(-1)!
    await cloud.client.call('sendMessage', { chat_id, text, entities: [] })
  }, text)
  // Being in the document is enough, since whoever reads further up doesn't have it in view.
  await post(text).waitFor({ state: 'attached' })
}

test('a channel opens at its newest post and follows, but stands still for whoever reads further up', async () => {
  await post('Горячую воду дадут к вечеру').waitFor()
  await publish('Вода есть')
  // Less than 800 from the top, so the list has followed down to the new post.
  expect(await place('Вода есть')).toBeLessThan(800)

  const field = page.getByRole('textbox', { name: 'Сообщение' })
  await field.fill('Спасибо')
  const read = '100. Показания счётчиков передайте до вечера'
  // Away from the end now, with a draft begun: the next post must disturb neither the place, nor
  // the words, nor the focus.
  await post(read).scrollIntoViewIfNeeded()
  const before = await place(read)
  await publish('Света нет')
  expect(await place(read)).toBe(before)
  expect(await field.inputValue()).toBe('Спасибо')
  expect(await field.evaluate((element) => element === document.activeElement)).toBe(true)

  const older = page.getByRole('button', { name: 'Показать предыдущие сообщения' })
  await older.scrollIntoViewIfNeeded()
  const oldest = '73. Показания счётчиков передайте до вечера' // pushed out by the newest, and still there
  // Older posts are put in above this one, which would push it down. The same distance afterwards
  // means that the list made up for their height.
  const top = await place(oldest)
  await older.click()
  await post('30. Показания счётчиков передайте до вечера').waitFor({ state: 'attached' })
  expect(await place(oldest)).toBe(top)

  await field.press('Enter') // whoever says something wants to see it
  await expect.poll(() => place('Спасибо')).toBeLessThan(800)
})

test('what somebody was writing waits for them while they look into another chat', async () => {
  const field = page.getByRole('textbox', { name: 'Сообщение' })
  await field.fill('Завтра субботник')
  await page.getByRole('button', { name: 'Кофе на Речной' }).click()
  // Waits for the other channel's own post first; read sooner, the field might still be that of
  // the channel just left.
  await post('Готово, ждём вас к 9:15').waitFor()
  expect(await field.inputValue()).toBe('')
  await page.getByRole('button', { name: 'Дом на Речной, 14' }).click()
  await post('Горячую воду дадут к вечеру').waitFor()
  expect(await field.inputValue()).toBe('Завтра субботник')
})

test('whoever read further up comes back there from another screen', async () => {
  // Post 40 comes only with the earlier ones, so it can tell later whether they were kept.
  await page.getByRole('button', { name: 'Показать предыдущие сообщения' }).click()
  const early = post('40. Показания счётчиков передайте до вечера')
  await early.waitFor({ state: 'attached' })
  await page.getByRole('button', { name: 'Управление каналом' }).click()
  await page.getByRole('heading', { name: 'Приглашения' }).waitFor()
  await page.getByRole('button', { name: '‹ Назад' }).click()
  await page.getByRole('button', { name: 'Управление каналом' }).waitFor()
  // Long enough for another answer with the newest posts, which must not throw out the older ones
  // loaded by hand.
  await page.waitForTimeout(3_500) // it asked again meanwhile
  expect(await early.count()).toBe(1)
})

test('whoever may only correct what others publish can do that', async () => {
  const editor = await playground.open({ cloud: 'full' })
  // Done before the channel is opened, so its first answer already carries the lesser rights.
  await editor.evaluate(() => {
    const { client } = (globalThis as unknown as { cloud: Cloud }).cloud
    // Kept aside before `client.call` is replaced; otherwise the new function would end up calling
    // itself.
    const { call } = client
    client.call = async (method, ...rest) => {
      const answer = await call(method, ...rest)
      // Only the answer about the chat is changed: no owner, and the single right to edit.
      // Everything else goes through as it is.
      if (method === 'getChat') Object.assign(answer, { is_owner: false, permissions: ['edit'] })
      return answer
    }
  })
  await editor.getByRole('button', { name: 'Дом на Речной, 14' }).click()
  const closed = editor.getByText('Публикации создают администраторы канала.')
  await closed.waitFor()
  // The last such button belongs to the newest post, whose text is changed below.
  await editor.getByRole('button', { name: 'Изменить', exact: true }).last().click()
  const field = editor.getByRole('textbox', { name: 'Изменить сообщение' })
  expect(await field.evaluate((element) => element === document.activeElement)).toBe(true)
  await field.fill('Горячую воду дадут к утру')
  await field.press('Enter')
  // Looked for in the feed, so the words still in the field can't pass for a corrected post.
  await editor.getByRole('feed').getByText('Горячую воду дадут к утру', { exact: true }).waitFor()
  // With the correction done, the notice is back in place of a field: editing gave no right to
  // publish.
  await closed.waitFor()
})
