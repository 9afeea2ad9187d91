// What a friend sends is looked at, kept, answered and taken back, in a real window. One story; each test goes on where
// the one before ended.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Resvg } from '@resvg/resvg-js'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'

import { soon, type Somebody } from '../src/messaging/journeys/world.ts'
import type { Attachment } from '../src/messaging/index.ts'
import { befriend, type Friendship } from './friend.ts'
import { takePicture } from './pictures.ts'
import { openWorld, type World } from './world.ts'

/**
 * A folder of its own for each run, so that saved files do not meet those of another run. It is
 * deleted at the end.
 */
const folder = mkdtempSync(join(tmpdir(), 'talvek-viewers-'))
let world: World
let talk: Friendship
let anna: Awaited<ReturnType<World['openPerson']>>
let page: Page
let friend: Somebody
let chat: string
let hasBrokenOff = false

beforeAll(async () => {
  world = await openWorld()
  talk = await befriend(world)
  ;({ anna, friend, chat } = talk)
  page = anna.page
})
afterAll(async () => {
  // The friend leaves while the world is still there to take leave of.
  await talk.end()
  await world.close()
  rmSync(folder, { recursive: true, force: true })
})
beforeEach(({ skip }) => skip(hasBrokenOff, 'the story broke off before'))
// After the first failure the rest of the story is skipped: each test starts from the photo, the
// message or the open viewer that the one before left behind.
afterEach(({ task }) => void (hasBrokenOff ||= task.result?.state === 'fail'))

/**
 * The same colour and size give the same bytes each time. The test that saves a photo relies on
 * this, and draws the picture again to compare it with the file.
 */
const picture = (colour: string, width: number, height: number) =>
  new Resvg(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
      <rect width="100%" height="100%" fill="${colour}"/><circle cx="50%" cy="50%" r="90" fill="white"/></svg>`,
  )
    .render()
    .asPng()

const attachment = (bytes: Uint8Array, fields: Partial<Attachment> = {}): Attachment => {
  const mimeType = fields.mimeType ?? 'image/png'
  // The URL is made in the test's own process, where the friend also lives; it is not one of the
  // page's.
  const localUri = URL.createObjectURL(new Blob([new Uint8Array(bytes)], { type: mimeType }))
  // `fields` comes last and so wins over the defaults. A caller can turn the image into a video or
  // a document, or give a size in pixels.
  return { id: 'picked', kind: 'image', mimeType, localUri, size: bytes.length, ...fields }
}
const photo = (colour: string, width = 800, height = 600) =>
  attachment(picture(colour, width, height), { width, height })

/** A second of changing colours. As the browser records it, it tells nobody how long it is. */
const film = async () =>
  new Uint8Array(
    await page.evaluate(async () => {
      const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 180 })
      const recorder = new MediaRecorder(canvas.captureStream(20), { mimeType: 'video/webm' })
      const parts: Blob[] = []
      recorder.addEventListener('dataavailable', ({ data }) => parts.push(data))
      recorder.start()
      const brush = canvas.getContext('2d')!
      // Forty steps of 25 milliseconds make the second, and the hue goes from 0 to 351 so that the
      // picture keeps changing.
      for (let x = 0; x < 40; x += 1) {
        brush.fillStyle = `hsl(${x * 9} 60% 60%)`
        brush.fillRect(0, 0, 320, 180)
        await new Promise((resolve) => setTimeout(resolve, 25))
      }
      await new Promise((resolve) => {
        // Listened for before `stop` is called. The recorder delivers its last data before it
        // fires this event, so `parts` is complete afterwards.
        recorder.addEventListener('stop', resolve)
        recorder.stop()
      })
      // The bytes leave the page as a plain array of numbers and are made a `Uint8Array` again
      // outside.
      return [...(await new Blob(parts).bytes())]
    }),
  )

/**
 * Functions and not constants, because `page` has no value until beforeAll has run.
 */
const viewer = () => page.getByTestId('media-viewer-surface')
const title = (text: string) => viewer().getByRole('heading', { name: text, exact: true })
const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * Despite its name it returns no yes or no: it waits until the viewer is gone and throws if it
 * stays.
 */
const isClosed = () => viewer().waitFor({ state: 'detached' })
/**
 * The last match in the document. With the viewer open that is its own picture and not one of
 * those in the chat.
 */
const onTop = (selector: string) => page.locator(selector).last()

async function choose(action: string) {
  await button('Действия с медиа').click()
  await button(action).click()
}

test('an album opens at the photo that was pressed, and is paged through', async () => {
  // The second photo is the only upright one, 600 by 900. It is the one opened and saved later, so
  // its colour and size must agree with the comparison there.
  await friend.sendImageAlbum(chat, [photo('#36c'), photo('#c63', 600, 900), photo('#393')], 'Озеро')
  await page
    .getByTestId('desktop-conversation-sidebar')
    .getByRole('button', { name: 'friend', exact: true })
    .click()
  await page.getByRole('button', { name: 'Фото 2 из 3' }).click()
  await title('2 из 3').waitFor()
  await takePicture(page, 'album')

  // Two presses from photo 2: the first leads to photo 3, the second must change nothing. Paging
  // does not start again at photo 1.
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('ArrowRight')
  await title('3 из 3').waitFor()
  expect(await button('Следующее фото').isVisible()).toBe(false)
  await button('Предыдущее фото').click()
  await title('2 из 3').waitFor()
})

test('two presses bring a photo near, and every way out leads back to the chat', async () => {
  // `viewportSize` is null when the window keeps its natural size; then the page is asked.
  const { width, height } =
    page.viewportSize() ?? (await page.evaluate(() => ({ width: innerWidth, height: innerHeight })))
  const middle = [width / 2, height / 2] as const
  // The measured rectangle includes the enlargement, so its width shows how near the photo is: a
  // photo 400 wide must measure 1000 after the double press.
  const drawn = () => onTop('img[alt=Фото]').evaluate((image) => image.getBoundingClientRect().width)
  const whole = await drawn()
  await page.mouse.dblclick(...middle)
  await expect.poll(drawn).toBeCloseTo(whole * 2.5)
  // Once for each letter, so two turns of the wheel. They must end at exactly the first width and
  // not below it.
  for (const _ of 'ab') await page.mouse.wheel(0, 600)
  await expect.poll(drawn).toBe(whole)

  await page.evaluate(() => history.pushState(history.state, '', '#here')) // something to go back from
  const back = await page.context().newCDPSession(page)
  const ways: (() => Promise<unknown>)[] = [
    () => page.keyboard.press('Escape'),
    () => page.mouse.click(...middle),
    () => button('Назад в чат').click(),
    () => page.keyboard.press('Alt+ArrowLeft'),
    async () => {
      // Sent through the browser's own protocol, because `page.mouse` knows only the left, middle
      // and right buttons.
      const press = { x: middle[0], y: middle[1], button: 'back', clickCount: 1 } as const
      await back.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...press })
      await back.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...press })
    },
  ]
  // The photo is opened again after each way out, which leaves it open for the next test as well.
  for (const leave of ways) {
    await leave()
    await isClosed()
    await page.getByRole('button', { name: 'Фото 2 из 3' }).click()
    await title('2 из 3').waitFor()
  }
  // Going back must have closed the viewer and nothing more: had it also left the page's own
  // entry, "#here" would be missing from the address.
  expect(page.url()).toContain('#here')
})

test('fingers page, bring near, and throw it away', async () => {
  const touch = await page.context().newCDPSession(page)
  /** Each finger from one place to another. */
  async function glide(...fingers: { from: [number, number]; to: [number, number] }[]) {
    // The first position, 0, is the touch itself; the other four are moves. The end is sent with
    // no fingers left on the glass.
    for (const way of [0, 0.25, 0.5, 0.75, 1]) {
      const touchPoints = fingers.map(({ from, to }, id) => ({
        id,
        x: from[0] + (to[0] - from[0]) * way,
        y: from[1] + (to[1] - from[1]) * way,
      }))
      await touch.send('Input.dispatchTouchEvent', { type: way ? 'touchMove' : 'touchStart', touchPoints })
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
  // Eighty pixels to the left turn the page from photo 2 to 3, although the finger also slips down
  // by 20.
  await glide({ from: [600, 400], to: [520, 420] })
  await title('3 из 3').waitFor()
  await glide({ from: [600, 400], to: [660, 420] }) // too short to mean anything
  // Two fingers go from 200 pixels apart to 400, which doubles the picture. `a` in the matrix
  // below is its horizontal scale.
  await glide({ from: [500, 400], to: [400, 400] }, { from: [700, 400], to: [800, 400] })
  const scale = () =>
    onTop('img[alt=Фото]').evaluate((image) => new DOMMatrix(getComputedStyle(image).transform).a)
  expect(await scale()).toBeCloseTo(2)
  // At its whole size this drag of 100 pixels to the right would lead back to photo 2. Enlarged,
  // the photo has to stay on number 3.
  await glide({ from: [600, 400], to: [700, 400] }) // moves it now
  await title('3 из 3').waitFor()
  // From 400 pixels apart to 40 is a tenth, which would make 0.2 out of 2. The scale stops at 1.
  await glide({ from: [400, 400], to: [580, 400] }, { from: [800, 400], to: [620, 400] })
  expect(await scale()).toBe(1)
  // Two hundred pixels down with hardly a move sideways throws the photo away.
  await glide({ from: [600, 300], to: [610, 500] })
  await isClosed()
  await page.getByRole('button', { name: 'Фото 2 из 3' }).click()
  await title('2 из 3').waitFor()
})

test('it is saved where one says, passed on, and answered', async () => {
  const target = join(folder, 'saved.png')
  await choose('Сохранить')
  await anna.answerDialog(target)
  await viewer().getByText('Сохранено').waitFor()
  await takePicture(page, 'saved')
  // Compared byte for byte: the photo has come through sending, receiving and saving without being
  // encoded again.
  expect(readFileSync(target).equals(picture('#c63', 600, 900))).toBe(true)

  await choose('Поделиться')
  await isClosed()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /friend/ })
    .waitFor()
  await takePicture(page, 'asked where to')
  // Only the question is of interest here; Escape leaves it without passing anything on.
  await page.keyboard.press('Escape')
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await page.getByRole('button', { name: 'Фото 2 из 3' }).click()
  await choose('Ответить')
  await isClosed()
  await page.getByText('Ответ на сообщение').waitFor()
  // Typed without a press into the field, so choosing to answer must have put the cursor there.
  await page.keyboard.type('Где это?')
  await page.keyboard.press('Enter')
  await soon(() => expect(friend.texts(chat)).toContain('Где это?'))
})

test('a copied photo is pasted, sent, and taken back from the viewer', async () => {
  await page.getByRole('button', { name: 'Фото 1 из 3' }).click({ button: 'right' })
  await button('Копировать изображение').press('Enter') // a menu takes no press right after it has opened
  await page.getByText('Скопировано в буфер').waitFor()
  await page.locator('textarea').focus()
  await page.keyboard.press('Control+V')
  await page.getByText('Фото выбрано').waitFor()
  await page.keyboard.press('Enter')
  // Looks in the friend's store and not in Anna's window, so it shows what reached the other side.
  // The photos of the album are left out because the friend sent them.
  const own = () =>
    friend.store
      .getState()
      .messages[chat].find(({ senderId, kind }) => senderId !== friend.userId && kind === 'image')
  await soon(() => expect(own()).toBeTruthy())

  await onTop('[data-picture] img').click()
  await title('Фото').waitFor()
  await choose('Удалить')
  await isClosed()
  await takePicture(page, 'asked before deleting')
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /^Удалить/ })
    .click()
  // Deleting has to take the photo away from the friend too.
  await soon(() => expect(own()).toBeUndefined())
})

test('a film plays with its sound, and what is broken says so', async () => {
  const bytes = await film()
  // The length is given here because the recorded file does not tell it.
  const clip = { kind: 'video', mimeType: 'video/webm', width: 320, height: 180, durationMs: 1000 } as const
  const words = new TextEncoder().encode('no picture at all')
  await friend.sendAttachment(chat, attachment(bytes, clip))
  await button('Открыть видео').last().click()
  await title('Видео').waitFor()
  const player = viewer().locator('video')
  // Both conditions are read in one go. A time beyond 0.3 seconds shows that the film really runs
  // and is not just loaded.
  await expect
    .poll(() => player.evaluate((video: HTMLVideoElement) => !video.muted && video.currentTime > 0.3))
    .toBe(true)
  await takePicture(page, 'film')
  await page.keyboard.press('Escape')
  await isClosed()

  // The first 90 bytes only: it is announced as the same film, but cannot be played.
  await friend.sendAttachment(chat, attachment(bytes.slice(0, 90), clip))
  // Without this wait `last()` could still find the whole film from above.
  await expect.poll(() => button('Открыть видео').count()).toBe(2)
  await button('Открыть видео').last().click()
  await viewer().getByText('Видео недоступно').waitFor()
  await page.keyboard.press('Escape')
  await isClosed()

  // Plain words sent as "image/png", the default type of `attachment`, so it is the decoding that
  // fails.
  await friend.sendAttachment(chat, attachment(words, { width: 40, height: 30 }))
  await page.getByText('Фото недоступно').waitFor()
  await onTop('[data-picture]').click()
  await viewer().getByText('Фото недоступно').waitFor()
  await page.keyboard.press('Escape')
  await isClosed()
  // After three things opened and closed, the keyboard must be back in the chat and what is typed
  // must still arrive.
  await page.keyboard.type('It does not open')
  await page.keyboard.press('Enter')
  await soon(() => expect(friend.texts(chat)).toContain('It does not open'))
})

test('a document is saved under its own name', async () => {
  const bytes = new TextEncoder().encode('%PDF of a kind')
  // The pieces may be 4 MiB long, so these 14 bytes fit into one.
  const fileChunks = { version: 1, chunkSize: 4_194_304 } as const
  await friend.sendAttachment(
    chat,
    attachment(bytes, { kind: 'document', mimeType: 'application/pdf', fileName: 'Карта.pdf', fileChunks }),
  )
  await page.getByText('Карта.pdf').last().click()
  await button('Скачать файл').click()
  const target = join(folder, 'Карта.pdf')
  await anna.answerDialog(target)
  await page.getByText('Файл сохранён').waitFor()
  await takePicture(page, 'document')
  // Read back from the disk, to see that the contents were saved along with the name.
  expect(readFileSync(target, 'utf8')).toBe('%PDF of a kind')
  await page.keyboard.press('Escape')
})
