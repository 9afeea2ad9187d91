// Everything one can send beside words: sent from a window, answered, passed on, taken back, and all there at the
// person's second computer. One story; each test goes on where the one before ended.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'

import { soon, soonEqual } from '../src/messaging/journeys/world.ts'
import { ANNA, befriend, drawPhoto, type Friendship } from './friend.ts'
import { takePicture } from './pictures.ts'
import { openWorld, type World } from './world.ts'

/**
 * Sends six kinds of things from one person's window and follows them through answers, a
 * forwarding and a deletion to that person's second computer. Setup befriends two people and has
 * the friend make a group and open both chats, because what arrived is read from the friend's
 * store. Bubbles are found by their place in THINGS, so the later tests rely on the first one
 * having sent them in that order. Once a test fails, `hasBrokenOff` makes the rest skip.
 */
const PATIENCE = { timeout: 30_000 }
const GROUP = 'Дача'
/** In the order in which they are sent, and stand in the chat. */
const THINGS = ['photo', 'album', 'pasted', 'document', 'sticker', 'emoji'] as const

let world: World
let talk: Friendship
let page: Page
let group: string
let hasBrokenOff = false

beforeAll(async () => {
  world = await openWorld()
  talk = await befriend(world)
  page = talk.anna.page
  group = (await talk.friend.createGroup(GROUP, [talk.annaId])).id
  for (const chat of [group, talk.chat]) await talk.friend.open(chat)
  await openChat(page, 'friend')
})
afterAll(async () => {
  await talk.end()
  await world.close()
})
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
// `||=` keeps the flag once it is set; a plain assignment would let a skipped test, whose state is
// not 'fail', clear it again.
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

const openChat = (at: Page, name: string) =>
  at.getByTestId('desktop-conversation-sidebar').getByRole('button', { name, exact: true }).click()
/**
 * Places count from the top of the chat. The album's ten photos share one place here, though the
 * friend's store holds them as ten messages. Answers come below all six and move nothing, but a
 * row that vanished above would shift the ones after it.
 */
const bubble = (thing: (typeof THINGS)[number], at = page) =>
  at.locator('[data-message]').nth(THINGS.indexOf(thing)).locator('[data-bubble]')
const received = (chat = talk.chat) => talk.friend.store.getState().messages[chat] ?? []

async function attach(entry: RegExp, files: { name: string; mimeType: string; buffer: Buffer }[]) {
  await page.getByRole('button', { name: 'Прикрепить' }).click()
  // The wait for the file chooser starts before the click that opens it; the other way round the
  // event could pass unnoticed.
  const [dialog] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('dialog').getByRole('button', { name: entry }).click(),
  ])
  await dialog.setFiles(files)
}

const photo = (colour: string, width?: number, height?: number) => ({
  name: `${colour}.png`,
  mimeType: 'image/png',
  buffer: drawPhoto(colour, width, height),
})

/** A menu takes no press right after it has opened: it may belong to a double one. */
async function choose(thing: (typeof THINGS)[number], action: string) {
  await bubble(thing).click({ button: 'right' })
  await page.getByRole('dialog').getByRole('button', { name: action, exact: true }).press('Enter')
}

/** Sends what is ready, and waits until the friend has so many messages: a text would overtake an album. */
async function send(arrived: number) {
  // `arrived` is the friend's total, not what this press adds: the album of ten takes it from 1 to
  // 11, and the next four things bring it to 15.
  await page.keyboard.press('Enter')
  await soon(() => expect(received()).toHaveLength(arrived))
}

test('whatever is sent arrives', async () => {
  await attach(/^Галерея/, [photo('teal')])
  await page.getByText('Фото выбрано').waitFor()
  await send(1)

  // Hues go up in steps of 36, from 0 to 324, so no two files are alike. The first photo is 600 by
  // 900, the second 600 by 400, and so on in turns; the last test knows the album by its shared
  // width.
  await attach(
    /^Галерея/,
    Array.from({ length: 10 }, (_, nth) => photo(`hsl(${nth * 36} 50% 50%)`, 600, nth % 2 ? 400 : 900)),
  )
  await page.getByRole('button', { name: 'Убрать фото 10' }).waitFor()
  await page.keyboard.type('Все десять')
  await takePicture(page, 'ten photos')
  await send(11)

  // The picture enters the page as base64, since arguments are serialised on the way. `atob` gives
  // one character per byte, from which the PNG is rebuilt for the clipboard, and the paste is then
  // a real key press.
  await page.evaluate(async (base64) => {
    const bytes = Uint8Array.from(atob(base64), (sign) => sign.charCodeAt(0))
    const file = new Blob([bytes], { type: 'image/png' })
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': file })])
  }, drawPhoto('peru').toString('base64'))
  await page.keyboard.press('Control+V')
  await page.getByText('Фото выбрано').waitFor()
  await send(12)

  const buffer = Buffer.from('Под ковриком')
  await attach(/^Документ/, [{ name: 'Ключи.txt', mimeType: 'text/plain', buffer }])
  await page.getByText('Ключи.txt').waitFor()
  await send(13)

  await page.getByRole('button', { name: 'Открыть эмодзи' }).click()
  await page.getByRole('tab', { name: 'Стикеры', exact: true }).click()
  // A sticker leaves at the press, without Enter, so its arrival is awaited directly; the emoji
  // still needs the Enter of `send`.
  await page.getByRole('button', { name: '🍕 Hello wave' }).click()
  await soon(() => expect(received()).toHaveLength(14))
  await page.getByRole('tab', { name: 'Эмодзи', exact: true }).click()
  await page.getByRole('button', { name: '😂', exact: true }).click()
  await send(15)
  await page.keyboard.press('Escape') // the panel
  await takePicture(page, 'sent')

  const labels = received().map(({ plaintext }) => plaintext)
  // The caption belongs to the first photo of the album and the other nine carry the plain label,
  // so 1 + 10 + 4 labels make the 15 messages.
  const album = ['Все десять', ...Array<string>(9).fill('Фото')]
  expect(labels).toEqual(['Фото', ...album, 'Фото', 'Документ', 'Стикер 🍕', '😂'])
})

test('each of them can be answered', async () => {
  for (const thing of THINGS) {
    await choose(thing, 'Ответить')
    await page.keyboard.type(`Ответ: ${thing}`)
    await page.keyboard.press('Enter')
  }
  // Looks up the original of each answer by its id and names its kind; messages that answer
  // nothing drop out. A sticker is told by its attachment. The answer to the album points to one
  // of its photos, hence three images in a row.
  const answered = () =>
    received().flatMap(({ replyToId }) => {
      const original = received().find(({ id }) => id === replyToId)
      return original ? [original.attachment?.sticker ? 'sticker' : original.kind] : []
    })
  await soonEqual(answered, ['image', 'image', 'image', 'document', 'sticker', 'text'])
  await takePicture(page, 'answered')
})

test('they are passed on together, and one is taken back', async () => {
  await choose('document', 'Выделить')
  await bubble('sticker').click()
  await bubble('emoji').click()
  await bubble('album').getByRole('button', { name: 'Фото 3 из 10' }).click()
  await page.getByRole('button', { name: 'Переслать выбранные сообщения: 4' }).click()
  await page.getByRole('dialog').getByRole('button', { name: GROUP }).click()
  // The photo was picked last but stands first: the group gets them in the order of the chat, not
  // of the presses.
  await soonEqual(
    () => received(group).map(({ plaintext }) => plaintext),
    ['Фото', 'Документ', 'Стикер 🍕', '😂'],
  )

  // Kept before the deletion, because other messages bear the label 'Фото' too and only the id
  // shows which one went.
  const [{ id: first }] = received()
  await choose('photo', 'Удалить')
  await page.getByRole('dialog').getByRole('button', { name: 'Удалить сообщение' }).click()
  await soon(() => expect(received().some(({ id }) => id === first)).toBe(false))
})

test('a second computer shows it all', async () => {
  const { page: laptop } = await world.openPerson('laptop', { env: { LANGUAGE: 'ru' } })
  await laptop.getByRole('button', { name: 'Войти', exact: true }).click()
  await laptop.locator('input[autocomplete=username]').fill(ANNA.login)
  await laptop.locator('input[autocomplete=current-password]').fill(ANNA.password)
  await laptop.keyboard.press('Enter')

  /** Widths of the pictures in the messages, as their files have them. */
  const widths = () =>
    laptop
      .locator('[data-bubble] img')
      .evaluateAll((pictures: HTMLImageElement[]) => pictures.map(({ naturalWidth }) => naturalWidth))
  await openChat(laptop, 'friend')
  await laptop.getByText('Все десять').waitFor()
  await laptop.locator('[data-message]').first().scrollIntoViewIfNeeded() // files come as they are looked at
  // `naturalWidth` is 0 until a picture has loaded, hence the polling. The ten of 600 are the
  // album, and 800 is the pasted picture, drawn without a size; the deleted photo would have put
  // another 800 in front.
  await expect.poll(widths, PATIENCE).toEqual([...Array<number>(10).fill(600), 800, 256, 256])
  const room = (part: string) =>
    laptop
      .locator(`[data-photo] ${part}`)
      .evaluateAll((parts) => parts.map((one) => Math.round(one.getBoundingClientRect().height)))
  expect(await room('img')).toEqual(await room('button')) // a tall photo stays in its place, too
  await laptop.getByText('Ключи.txt').click()
  await laptop.getByRole('dialog').getByText('Под ковриком').hover()
  await laptop.mouse.down()
  await laptop.mouse.move(4, 400)
  await laptop.mouse.up()
  expect(await laptop.locator('dialog[open]').count()).toBe(1) // whoever marks words may let go beside them
  await laptop.keyboard.press('Escape')
  await takePicture(laptop, 'second computer')

  await openChat(laptop, GROUP)
  await expect.poll(widths, PATIENCE).toEqual([600, 256, 256])
  await takePicture(laptop, 'passed on')
})
