// What people do with a whole chat, and what they take from one to another. One story; each test goes on where the one
// before ended.
import { Resvg } from '@resvg/resvg-js'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'

import { soon, soonEqual, type Somebody } from '../src/messaging/journeys/world.ts'
import { befriend, type Friendship } from './friend.ts'
import { takePicture } from './pictures.ts'
import { openWorld, type World } from './world.ts'

const GROUP = 'Поход на Ладогу'

/**
 * All tests share these. Anna is a window that gets clicked; her friend has none and is asked and
 * steered through `friend.store` and its methods, so each test can check both sides.
 */
let world: World
let talk: Friendship
let anna: Awaited<ReturnType<World['openPerson']>>
let page: Page
let friend: Somebody
let chat: string
let group: string
let hasBrokenOff = false

beforeAll(async () => {
  world = await openWorld()
  talk = await befriend(world)
  ;({ anna, friend, chat } = talk)
  page = anna.page
  // The group has two members, Anna and her friend, which the last test counts on.
  group = (await friend.createGroup(GROUP, [talk.annaId])).id
  for (const open of [chat, group]) await friend.open(open)
})
afterAll(async () => {
  // The friendship was made in the world, so it ends before the world closes.
  await talk.end()
  await world.close()
})
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

const sidebar = () => page.getByTestId('desktop-conversation-sidebar')
const openChat = (name: string) => sidebar().getByRole('button', { name, exact: true }).click()
/**
 * Only within the dialog: the name of the group, for one, stands in the sidebar as well, and a
 * search over the whole page would find both.
 */
const button = (name: string | RegExp) => page.getByRole('dialog').getByRole('button', { name })
const bubble = (text: string) => page.locator('[data-bubble]', { hasText: text })
/**
 * The chat as the friend sees it, so a change here shows that what Anna set has reached the other
 * side.
 */
const row = () => friend.store.getState().conversations.find(({ id }) => id === chat)

/**
 * Opens the menu of the chat now on screen and presses one entry. What the entry asks next is left
 * to the caller.
 */
async function choose(entry: string) {
  await page.getByRole('button', { name: 'Действия с чатом' }).click()
  await button(entry).click()
}

/**
 * Draws a PNG in this process, as the friend has no page to pick a file in. The measures given
 * along, 800 by 600, are those of the drawing, and the test compares them after forwarding.
 */
function photo() {
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="600">
    <rect width="100%" height="100%" fill="#36c"/><circle cx="50%" cy="50%" r="90" fill="white"/></svg>`
  const bytes = new Uint8Array(new Resvg(drawing).render().asPng())
  const localUri = URL.createObjectURL(new Blob([bytes], { type: 'image/png' }))
  const file = { mimeType: 'image/png', localUri, size: bytes.length, width: 800, height: 600 }
  return { id: 'picked', kind: 'image' as const, ...file }
}

test('a text and a photo go on to a group, in their order and under their first name', async () => {
  await friend.sendText(chat, 'Стоянка у мельницы')
  await friend.sendAttachment(chat, { ...photo(), caption: 'Вот она' })
  await openChat('friend')
  await page.locator('[data-picture] img').waitFor()

  await bubble('Стоянка у мельницы').click({ button: 'right' })
  await button('Выделить').press('Enter') // a click would have to wait: so soon it may belong to a double one
  // While messages are being chosen, a plain click adds one more, which makes the 2 in the next
  // button's name.
  await bubble('Вот она').click()
  await page.getByRole('button', { name: 'Переслать выбранные сообщения: 2' }).click()
  await page.getByRole('dialog', { name: 'Переслать сообщения: 2' }).waitFor()
  await takePicture(page, 'forwarding')
  await button(GROUP).click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.getByText('Выбрано').waitFor({ state: 'detached' })

  // The caption of the photo counts as its text, so both the order and the words are checked.
  await soonEqual(() => friend.texts(group), ['Стоянка у мельницы', 'Вот она'])
  const [text, picture] = friend.store.getState().messages[group]
  // Anna passed them on, but the friend wrote them first, and that name must stay.
  for (const { forwardedFrom } of [text, picture]) expect(forwardedFrom?.senderName).toBe('friend')
  await soon(() => expect(picture.attachment).toMatchObject({ kind: 'image', width: 800, height: 600 }))
  await openChat(GROUP)
  await bubble('Стоянка у мельницы').getByText('Переслано от').waitFor()
  await page.locator('[data-picture] img').waitFor()
  await takePicture(page, 'forwarded')
})

test('a muted chat tells of its messages without a sound', async () => {
  await openChat('friend')
  await choose('Звук уведомлений')
  await takePicture(page, 'sound')
  await button('Выключить на 1 час').click()
  // A picture in the row of the list shows that the chat is muted; the menu then tells until when.
  await sidebar().getByRole('button', { name: 'friend', exact: true }).locator('svg').first().waitFor()
  await page.getByRole('button', { name: 'Действия с чатом' }).click()
  await button(/Без звука до/).waitFor()
  await page.keyboard.press('Escape')

  // The notices are looked at while her window is closed.
  await anna.close()
  await friend.sendText(chat, 'Тихо')
  await friend.sendText(group, 'Громко')
  // The group isn't muted and serves as the comparison: its notice has sound, the other doesn't.
  // Neither their order nor further notices matter.
  await expect
    .poll(async () => (await anna.notices()).map(({ body, silent }) => [body, silent]), { timeout: 20_000 })
    .toEqual(
      expect.arrayContaining([
        [expect.stringContaining('Тихо'), true],
        [expect.stringContaining('Громко'), false],
      ]),
    )
  // Brings the window back, which the following tests go on using.
  await anna.trayClick()
})

test('auto-delete is set for both, and ends for both', async () => {
  await choose('Автоудаление')
  // One above the highest number allowed, typed without a click, so the field must have the focus
  // by itself.
  await page.keyboard.type('61')
  await page.getByText('Введите целое число от 1 до 60').waitFor()
  // The whole name has to be 5; a plain string would also match 15 or 50.
  await button(/^5$/).click()
  await takePicture(page, 'auto-delete')
  await button('Включить автоудаление').click()
  await page.getByRole('alertdialog', { name: 'Автоудаление включено' }).getByRole('button').click()
  // Anna set it, and the friend's side must learn the same 5 minutes.
  await soon(() => expect(row()?.retentionMinutes).toBe(5))
  await friend.sendText(chat, 'Ненадолго')
  await bubble('Ненадолго').waitFor()
  // Only a message sent while the setting is on is known here to carry an end.
  expect(friend.store.getState().messages[chat].at(-1)?.expiresAt).toBeTruthy()

  await choose('Автоудаление')
  await button('Выключить автоудаление').click()
  await page.getByRole('alertdialog', { name: 'Автоудаление выключено' }).getByRole('button').click()
  await soon(() => expect(row()?.retentionMinutes).toBeUndefined())
})

test('a cleared history is gone for both, and the chat goes on', async () => {
  await choose('Удалить историю')
  // The menu entry and the button that confirms bear the same words; this is the second press.
  await button(/^Удалить историю$/).click()
  await bubble('Ненадолго').waitFor({ state: 'detached' })
  // Empty for the friend too, not just out of Anna's sight.
  await soonEqual(() => friend.texts(chat), [])
  await friend.sendText(chat, 'С чистого листа')
  await bubble('С чистого листа').waitFor()
  // Exactly one bubble: the new message, and nothing old come back with it.
  expect(await page.locator('[data-bubble]').count()).toBe(1)
})

test('whoever leaves a group is back among the chats, and the others stay', async () => {
  await openChat(GROUP)
  await choose('Покинуть группу')
  // Matched whole, so that 'Покинуть группу' can't be taken for the confirmation.
  await button(/^Покинуть$/).click()
  await sidebar().getByRole('button', { name: GROUP, exact: true }).waitFor({ state: 'detached' })
  // The address must let go of the group as well, or the window would still point at a chat she
  // has left.
  await page.waitForURL((url) => !url.pathname.includes(group))
  await takePicture(page, 'left')
  await soon(() => {
    const left = friend.store.getState().conversations.find(({ id }) => id === group)
    // Two members less one. Had the friend lost the group, `left` would be undefined and the check
    // would fail.
    expect(left?.memberCount).toBe(1)
  })
})
