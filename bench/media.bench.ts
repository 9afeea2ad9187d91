// What films and video notes cost a list that is being scrolled, beside the same rows with pictures in their place.
import type { Page } from 'playwright-core'
import { startPlayground } from '../dev/playground/index.ts'
import type { Message, MessengerState } from '../src/messaging/index.ts'
import type { Bench } from './bench.ts'

const ROWS = 300
const RUNS = 3
const FRAMES = 600
/** In pixels a frame: so slowly that all may play, and so fast that nothing is seen. */
const SPEEDS = { slowly: 20, fast: 200 }

const benches: Bench[] = Object.entries(SPEEDS).map(([name, step]) => ({
  name: `films, scrolled ${name}`,
  limit: `frames over 20 ms, ${ROWS} films and notes moved by ${step} px a frame: at most 3 points more than photos`,
  run: () => scroll(step),
}))

export default benches

async function scroll(step: number) {
  const playground = await startPlayground()
  try {
    const pages: Page[] = []
    for (const kind of ['video', 'image'] as const) {
      const page = await playground.open({ messages: 10, files: true })
      await page.evaluate(fill, { kind, count: ROWS })
      await page.waitForFunction((rows) => document.querySelectorAll('article').length === rows, ROWS)
      pages.push(page)
    }
    const slow = [0, 0]
    for (let run = 0; run < RUNS; run++) {
      for (const [index, page] of pages.entries()) {
        await page.bringToFront()
        slow[index] += await page.evaluate(slowFrames, { frames: FRAMES, step })
      }
    }
    const [films, photos] = slow.map((count) => (100 * count) / (RUNS * FRAMES))
    return { measured: films - photos, reference: 3, unit: 'points more', atMost: 1 }
  } finally {
    await playground.close()
  }
}

/** In the page: the chat holds nothing but films and notes, or a photo in the place of each. */
function fill({ kind, count }: { kind: 'video' | 'image'; count: number }) {
  const { store } = globalThis as unknown as {
    store: { getState(): MessengerState; setState(change: Partial<MessengerState>): void }
  }
  const { messages } = store.getState()
  const samples = messages.chat0.filter((message) => message.kind === kind && !message.attachment?.album)
  const rows = Array.from({ length: count }, (_, index): Message => {
    const sample = samples[index % 2]
    return { ...sample, id: `row-${index}`, createdAt: new Date(Date.now() + index * 1000).toISOString() }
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
    if (scroller.scrollTop === scrollTop) way = -way
    const now = await frame()
    if (now - before > 20) slow++
    before = now
  }
  return slow
}
