// Finding somebody: from the first screen after the registration to a chat with them.
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openWorld, register, type World } from './world.ts'

/**
 * Registers two people side by side, lets one search for the other while the network fails and
 * returns, and then opens and deletes their chat in a narrow window. Both tests share one world:
 * the second opens 'anna' again and goes straight to the chat, so it needs the account and the
 * chat that the first one left.
 */
let world: World
beforeAll(async () => void (world = await openWorld()))
afterAll(() => world.close())

test('a newcomer finds a friend by name, also after the network was away, and their chat opens', async () => {
  const [anna, boris] = await Promise.all([world.openPerson('anna'), world.openPerson('boris')])
  await Promise.all([
    register(anna.page, { login: 'anna2026', password: 'anna-password', name: 'Анна' }),
    register(boris.page, { login: 'bear', password: 'boris-password', name: 'Борис' }),
  ])
  const { page, line } = anna

  await page.getByRole('button', { name: 'Find your people' }).click()
  await page.locator('input:focus').waitFor()
  // Cut before the first letter, so that the search itself fails and offers to be repeated.
  line.cut()
  await page.keyboard.type('bor') // either alphabet will do
  await page.getByText('Не удалось найти людей').waitFor()
  line.mend()
  await page.getByRole('button', { name: 'Повторить' }).click()
  const found = page.getByTestId('desktop-people-panel').getByRole('listitem')
  await found.waitFor()
  expect(await found.innerText()).toContain('@bear')
  // End puts the caret behind "bor", so the next key makes "bori", which still fits. `isVisible`
  // looks at once and does not wait, so a row that vanished even briefly would be noticed.
  await page.getByRole('textbox', { name: 'Name or username' }).press('End')
  await page.keyboard.press('i')
  expect(await found.isVisible()).toBe(true) // nobody flickers while a name grows

  await found.getByRole('button').click()
  await page.waitForURL('**/chat/*')
  const open = page.getByTestId('desktop-conversation-sidebar').locator('[aria-current]')
  await open.waitFor()
  expect(await open.innerText()).toContain('Борис')
  await anna.quit()
})

test('in a narrow window a press opens a chat, and holding it offers to delete it', async () => {
  const { page } = await world.openPerson('anna', { size: { width: 600, height: 800 } })
  const chat = page.getByRole('button', { name: 'Борис' })
  await chat.click()
  await page.waitForURL('**/chat/*')
  await page.goBack()

  const deletion = page.getByRole('button', { name: 'Сообщения и вложения будут стёрты' })
  // The button stays down for half a second, which counts as holding; the plain click above opens
  // the chat instead.
  await chat.click({ delay: 500 })
  await deletion.waitFor()
  await page.keyboard.press('Escape')
  // Enter must wait until the offer is gone, or it could land there instead of on the row.
  await deletion.waitFor({ state: 'detached' })
  await page.keyboard.press('Enter') // on the row, as ever
  await page.waitForURL('**/chat/*')
  await page.goBack()

  await chat.click({ delay: 500 })
  await deletion.click()
  await page.getByRole('button', { name: 'Удалить чат', exact: true }).click()
  await page.getByText('Your chats will appear here').waitFor()
  expect(new URL(page.url()).pathname).toBe('/chats')
})
