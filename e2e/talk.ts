// Two people who have found each other, and what it takes to speak to one another.
import type { Page } from 'playwright-core'
import { sitDown } from '../src/messaging/journeys/world.ts'
import { createPerson } from '../src/messaging/testing/index.ts'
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
  await anna.page.getByRole('button', { name: 'Найти своих' }).click()
  await anna.page.locator('input:focus').fill('bear')
  await anna.page.getByTestId('desktop-people-panel').getByRole('listitem').getByRole('button').click()
  return [anna, boris] as const
}

/** Anna sits at a window; her friend has none, and keeps all in this directory. They have a chat. */
export async function openFriendship(world: World, directory: string) {
  const arrival = createPerson({ service: world.service, directory, handle: 'friend' }).then(sitDown)
  const anna = await world.openPerson('anna', RUSSIAN)
  await register(anna.page, ANNA)
  const friend = await arrival
  await friend.searchContacts(ANNA.login)
  const [{ id: annaId }] = friend.store.getState().contacts
  const { id: chat } = await friend.startDirect(annaId)
  return { anna, annaId, friend, chat }
}

/** Presses the record button and waits until the microphone is open. `page.mouse.up()` sends what was said. */
export async function hold(page: Page) {
  await page.getByRole('button', { name: 'Записать голосовое' }).hover()
  await page.mouse.down()
  await page.getByText('Вверх — закрепить').waitFor()
}

export const voices = (page: Page) =>
  page.getByRole('article').filter({ has: page.getByRole('slider', { name: 'Голосовое сообщение' }) })
