// A video note from the camera and a film from the disk, each from one person's window to the other's.
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { takePicture } from './pictures.ts'
import { openWorld, register, type World } from './world.ts'

const PATIENCE = { timeout: 30_000 }

/**
 * One chat serves all three tests, and the videos add up in it: the numbers expected later count
 * the note from the first test.
 */
let world: World
let anna: Page
let boris: Page
beforeAll(async () => {
  world = await openWorld()
  const russian = { env: { LANGUAGE: 'ru' } }
  const windows = await Promise.all([world.openPerson('anna', russian), world.openPerson('boris', russian)])
  ;[anna, boris] = windows.map(({ page }) => page)
  await Promise.all([
    register(anna, { login: 'anna2026', password: 'anna-password', name: 'Анна' }),
    register(boris, { login: 'bear', password: 'boris-password', name: 'Борис' }),
  ])
  await anna.getByRole('button', { name: 'Найти своих' }).click()
  await anna.locator('input:focus').fill('bear')
  await anna.getByTestId('desktop-people-panel').getByRole('listitem').getByRole('button').click()
  await anna.locator('textarea:focus').fill('Смотри')
  await anna.keyboard.press('Enter')
  // Anna's first message opens the chat on Boris's side as well, and he needs no press to see it.
  await boris.getByRole('feed').getByText('Смотри').waitFor()
  // Wraps `getUserMedia` so that each stream the app opens is also remembered in `opened`, where
  // `isWatched` looks. It has to be in place before the first recording, and a reload of Anna's
  // window would lose it.
  await anna.evaluate(() => {
    const opened: MediaStream[] = []
    const devices = navigator.mediaDevices
    // `bind` is necessary: the browser refuses this method when it is called without its object.
    const open = devices.getUserMedia.bind(devices)
    devices.getUserMedia = async (wanted) => {
      const stream = await open(wanted)
      opened.push(stream)
      return stream
    }
    Object.assign(globalThis, { opened })
  })
})
afterAll(() => world.close())

/** What moves in the chat, and whether it can be heard. */
const players = (page: Page) =>
  page
    .getByRole('feed')
    .locator('video')
    .evaluateAll((films: HTMLVideoElement[]) =>
      films
        .filter(({ paused, currentTime }) => !paused && currentTime > 0)
        .map(({ muted }) => (muted ? 'silent' : 'loud')),
    )

/** Whether the camera or the microphone is still open in this window. */
const isWatched = (page: Page) =>
  page.evaluate(() =>
    (globalThis as unknown as { opened: MediaStream[] }).opened.some((stream) =>
      stream.getTracks().some(({ readyState }) => readyState === 'live'),
    ),
  )

test('a note from the camera plays silently at the other side, and with sound after a press', async () => {
  // A short press switches the button from voice to video; the hold that follows is what records.
  await anna.getByRole('button', { name: 'Записать голосовое' }).click()
  await anna.getByRole('button', { name: 'Записать видеосообщение' }).hover()
  await anna.mouse.down()
  await anna.getByText('0:02 / 3:00').waitFor()
  await takePicture(anna, 'recording')
  // Checked while recording, so that the `false` at the end cannot come from a list that never
  // held a stream.
  expect(await isWatched(anna)).toBe(true)
  await anna.mouse.up()

  const note = boris.getByRole('button', { name: 'Воспроизвести видеосообщение со звуком' })
  await note.waitFor(PATIENCE)
  await expect.poll(() => players(boris), PATIENCE).toEqual(['silent'])
  await takePicture(boris, 'note')
  await note.click()
  await expect.poll(() => players(boris)).toEqual(['loud'])
  await takePicture(boris, 'note with sound')
  // With sound the note plays once. Back at "silent", it is moving again by itself without a
  // sound.
  await expect.poll(() => players(boris), PATIENCE).toEqual(['silent']) // it has come to its end
  expect(await isWatched(anna)).toBe(false)
})

test('whoever leaves the chat is filmed no longer, and nothing is sent', async () => {
  const button = anna.getByRole('button', { name: 'Записать видеосообщение' })
  // Measured before the press. `x` and `y` are the upper left corner, so the move below ends 22
  // pixels to the right of it and 80 above the button.
  const { x, y } = (await button.boundingBox())!
  await button.hover()
  await anna.mouse.down()
  await anna.mouse.move(x + 22, y - 80) // up, where it is locked
  await anna.mouse.up()
  // The mouse is already up, and the clock still runs: the recording is locked and neither sent
  // nor dropped.
  await anna.getByText('0:01 / 3:00').waitFor()
  await anna.getByRole('button', { name: 'Профиль', exact: true }).click()
  await expect.poll(() => isWatched(anna)).toBe(false)
  await anna.getByRole('button', { name: 'Чаты', exact: true }).click()
  await button.waitFor()
  // One is the note from the first test. A second would mean that the abandoned recording had been
  // sent.
  expect(await anna.getByRole('button', { name: 'Воспроизвести видеосообщение' }).count()).toBe(1)
})

test('a film from the disk plays silently and opens', async () => {
  // `evaluate` passes the function to the page as source text, so `filmed` may use nothing from
  // this module, and its result comes back as a string.
  const film = Buffer.from(await boris.evaluate(filmed), 'base64')
  await boris.getByRole('button', { name: 'Прикрепить' }).click()
  const [dialog] = await Promise.all([
    boris.waitForEvent('filechooser'),
    boris.getByRole('button', { name: /^Видео/ }).click(),
  ])
  await dialog.setFiles({ name: 'film.webm', mimeType: 'video/webm', buffer: film })
  await boris.getByText('Видео выбрано').waitFor()
  await boris.keyboard.press('Enter')

  const received = anna.getByRole('button', { name: 'Открыть видео' })
  await received.waitFor(PATIENCE)
  // Two, because Anna's own note from the first test plays in the same feed beside the film.
  await expect.poll(() => players(anna), PATIENCE).toEqual(['silent', 'silent'])
  await takePicture(anna, 'film')
  await received.click()
  await anna.getByRole('dialog').locator('video').waitFor()
  // `players` looks only inside the feed: while the film is open in the dialog, nothing behind it
  // may go on playing.
  await expect.poll(() => players(anna)).toEqual([])
  await takePicture(anna, 'opened')
})

/** In the page: a second and a half of colours and a tone, as base64. */
async function filmed() {
  const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 360 })
  const brush = canvas.getContext('2d')!
  const sound = new AudioContext()
  const tone = sound.createOscillator()
  // The tone goes into a stream and not to the speakers, so recording it makes no noise.
  const loudspeaker = sound.createMediaStreamDestination()
  tone.connect(loudspeaker)
  tone.start()
  const stream = new MediaStream([...canvas.captureStream(24).getTracks(), ...loudspeaker.stream.getTracks()])
  const recorder = new MediaRecorder(stream, { mimeType: 'video/webm' })
  // Started without an interval, the recorder hands over its data in one piece after `stop`, so
  // the first event already carries the whole film.
  const recorded = new Promise<Blob>((resolve) =>
    recorder.addEventListener('dataavailable', ({ data }) => resolve(data)),
  )
  recorder.start()
  const start = performance.now()
  while (performance.now() - start < 1500) {
    brush.fillStyle = `hsl(${(performance.now() - start) / 8} 70% 60%)`
    brush.fillRect(0, 0, 640, 360)
    // Waiting for the next frame lets the browser draw and record. A loop that never paused would
    // block the page for the whole 1.5 seconds.
    await new Promise(requestAnimationFrame)
  }
  recorder.stop()
  const reader = new FileReader()
  reader.readAsDataURL(await recorded)
  // The listener may be added after reading has begun, since `load` is fired in a later turn,
  // never during the call itself.
  await new Promise((resolve) => reader.addEventListener('load', resolve))
  await sound.close()
  // A data URL reads "data:…;base64,AAAA"; the part after the comma is the film.
  return (reader.result as string).split('base64,')[1]
}
