// Two people who have found each other, and what it takes to speak to one another.
import type { Page } from 'playwright-core'
import { register, type World } from './world.ts'

export const RUSSIAN = { env: { LANGUAGE: 'ru' } }
export const ANNA = { login: 'anna2026', password: 'anna-password', name: 'Анна' }

/** Anna has the chat open. */
export async function openTalk(world: World) {
  const [anna, boris] = await Promise.all(['anna', 'boris'].map((name) => world.openPerson(name, RUSSIAN)))
  await Promise.all([
    register(anna.page, ANNA),
    register(boris.page, { login: 'bear', password: 'boris-password', name: 'Борис' }),
  ])
  await openFirstChat(anna.page, 'bear')
  return [anna, boris] as const
}

/** As somebody does who has no chat yet and knows a friend's login. */
export async function openFirstChat(page: Page, login: string) {
  await page.getByRole('button', { name: 'Найти своих' }).click()
  await page.locator('input:focus').fill(login)
  await page.getByTestId('desktop-people-panel').getByRole('listitem').getByRole('button').click()
}

/** Presses the record button and waits until the microphone is open. `page.mouse.up()` sends what was said. */
export async function hold(page: Page) {
  await page.getByRole('button', { name: 'Записать голосовое' }).hover()
  await page.mouse.down()
  await page.getByText('Вверх — закрепить').waitFor()
}

export const voices = (page: Page) =>
  page.getByRole('article').filter({ has: page.getByRole('slider', { name: 'Голосовое сообщение' }) })
