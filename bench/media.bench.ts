// What films and video notes cost a list that is being scrolled, beside the same rows with a poster in place of each.
import type { Page } from 'playwright-core'
import { startPlayground } from '../dev/playground/index.ts'
import type { Message, MessengerState } from '../src/messaging/index.ts'
import type { Bench } from './bench.ts'

const ROWS = 300
const RUNS = 3
const FRAMES = 400
/** In pixels a frame: so slowly that all may play, and so fast that nothing is seen. */
const SPEEDS = { slowly: 20, fast: 200 }

const benches: Bench[] = Object.entries(SPEEDS).map(([name, step]) => ({
  name: `films, scrolled ${name}`,
  limit: `frames over 20 ms, ${ROWS} films and notes moved by ${step} px a frame: at most 3 points more than posters`,
  run: () => scroll(step),
}))

export default benches

async function scroll(step: number) {
  const playground = await startPlayground()
  try {
    const pages: Page[] = []
    for (const plays of [true, false]) {
      const page = await playground.open({ messages: 10, files: true })
      await page.evaluate(fill, { plays, count: ROWS })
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
    const [films, posters] = slow.map((count) => (100 * count) / (RUNS * FRAMES))
    return { measured: films - posters, reference: 3, unit: 'points more', atMost: 1 }
  } finally {
    await playground.close()
  }
}

/** In the page: the chat holds nothing but films and notes, or a picture as small as their stills. */
function fill({ plays, count }: { plays: boolean; count: number }) {
  const { store } = globalThis as unknown as {
    store: { getState(): MessengerState; setState(change: Partial<MessengerState>): void }
  }
  const { messages } = store.getState()
  const samples = messages.chat0.filter(({ kind }) => kind === 'video')
  const rows = Array.from({ length: count }, (_, index): Message => {
    const sample = samples[index % samples.length]
    const row = {
      ...sample,
      id: `row-${index}`,
      createdAt: new Date(Date.now() + index * 1000).toISOString(),
    }
    if (plays) return row
    const { width = 1, height = 1 } = sample.attachment!
    const canvas = Object.assign(document.createElement('canvas'), {
      width: 320,
      height: (320 * height) / width,
    })
    const brush = canvas.getContext('2d')!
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
    if (scroller.scrollTop === scrollTop) way = -way
    const now = await frame()
    if (now - before > 20) slow++
    before = now
  }
  return slow
}
