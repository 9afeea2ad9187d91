// What media cost a list that is being scrolled, beside the same rows with a poster in place of each.
import type { Page } from 'playwright-core'
import { startPlayground } from '../dev/playground/index.ts'
import type { Message, MessengerState } from '../src/messaging/index.ts'
import type { Bench } from './bench.ts'

type Rows = 'films' | 'mixed'

const ROWS = 300
const RUNS = 3
/**
 * At SLOWLY this makes 8,000 px a run, at FAST 80,000.
 */
const FRAMES = 400
/** In pixels a frame: so slowly that all may play, and so fast that nothing is seen. */
const SLOWLY = 20
const FAST = 200

const bench = (name: string, what: Rows, step: number): Bench => ({
  name,
  limit: `frames over 20 ms, ${ROWS} rows moved by ${step} px a frame: at most 3 points more than posters`,
  run: () => scroll(what, step),
})

const benches = [
  bench('films, scrolled slowly', 'films', SLOWLY),
  bench('films, scrolled fast', 'films', FAST),
  bench('photos, voice, stickers and emoji, scrolled slowly', 'mixed', SLOWLY),
  bench('photos, voice, stickers and emoji, scrolled fast', 'mixed', FAST),
]

export default benches

async function scroll(what: Rows, step: number) {
  const playground = await startPlayground()
  try {
    const pages: Page[] = []
    // The order counts: the page with media becomes index 0 and the one with posters index 1, as
    // the subtraction below expects.
    for (const plays of [true, false]) {
      const page = await playground.open({ messages: 10, files: true })
      // The function is sent to the page as text and sees no constants of this module, so the
      // number of rows travels with it.
      await page.evaluate(fill, { what, plays, count: ROWS })
      await page.waitForFunction((rows) => document.querySelectorAll('article').length === rows, ROWS)
      pages.push(page)
    }
    const slow = [0, 0]
    for (let run = 0; run < RUNS; run++) {
      // The pages take turns within a run, so a slow spell of the computer touches both. Each has
      // to be in front while it is measured, as browsers hold back animation frames in hidden
      // tabs.
      for (const [index, page] of pages.entries()) {
        await page.bringToFront()
        slow[index] += await page.evaluate(slowFrames, { frames: FRAMES, step })
      }
    }
    // As a share of 1,200 frames: 60 slow ones are 5 points, and against 24 for the posters (2
    // points) the result is 3.
    const [films, posters] = slow.map((count) => (100 * count) / (RUNS * FRAMES))
    return { measured: films - posters, reference: 3, unit: 'points more', atMost: 1 }
  } finally {
    await playground.close()
  }
}

/** In the page: the chat holds nothing but these, or a picture as small as a still in place of each. */
function fill({ what, plays, count }: { what: Rows; plays: boolean; count: number }) {
  const { store } = globalThis as unknown as {
    store: { getState(): MessengerState; setState(change: Partial<MessengerState>): void }
  }
  const { messages } = store.getState()
  // Pictures of an album are left out, and of the other kinds only the lone thumbs-up is taken.
  const mixed = ({ kind, plaintext, attachment }: Message) =>
    ['image', 'audio', 'sticker'].includes(kind) ? !attachment?.album : plaintext === '👍'
  const samples = messages.chat0.filter(what === 'mixed' ? mixed : ({ kind }) => kind === 'video')
  const rows = Array.from({ length: count }, (_, index): Message => {
    // The samples repeat in turn: with 5 of them, row 7 shows sample 2. At least one has to fit.
    const sample = samples[index % samples.length]
    const row = {
      ...sample,
      id: `row-${index}`,
      createdAt: new Date(Date.now() + index * 1000).toISOString(),
    }
    if (plays) return row
    // Samples without a size count as 280 by 60, which gives a canvas 320 wide and 68 high.
    const { width = 280, height = 60 } = sample.attachment ?? {}
    const canvas = Object.assign(document.createElement('canvas'), {
      width: 320,
      height: (320 * height) / width,
    })
    const brush = canvas.getContext('2d')!
    // Steps of 7 degrees meet no hue twice within 360 rows, so each of the 300 posters is a
    // different picture.
    brush.fillStyle = `hsl(${index * 7} 60% 60%)`
    brush.fillRect(0, 0, canvas.width, canvas.height)
    const poster = {
      id: row.id,
      kind: 'image',
      mimeType: 'image/jpeg',
      localUri: canvas.toDataURL('image/jpeg'),
    } as const
    return { ...row, kind: 'image', attachment: { ...poster, width, height } }
  })
  store.setState({ messages: { ...messages, chat0: rows } })
}

/** Up and down the list; tells how many frames took longer than 20 ms. */
async function slowFrames({ frames, step }: { frames: number; step: number }) {
  const scroller = document.querySelector('[role=feed]')!.parentElement!
  const frame = () => new Promise<number>((resolve) => void requestAnimationFrame(resolve))
  let slow = 0
  let way = -step
  let before = await frame()
  for (let moved = 0; moved < frames; moved++) {
    const { scrollTop } = scroller
    scroller.scrollTop += way
    // The position did not change, so an end is reached and the next step goes the other way.
    if (scroller.scrollTop === scrollTop) way = -way
    const now = await frame()
    // At 60 frames a second a frame takes about 16.7 ms, and one left out makes it 33.3.
    if (now - before > 20) slow++
    before = now
  }
  return slow
}
