import { readFileSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { chromium, type Page } from 'playwright-core'
import { preview } from 'vite'
import { buildPage } from '../dev/build.ts'
import { findChromium } from '../dev/runtime/find-chromium.ts'
import { median, type Bench } from './bench.ts'

const FIRST_SCREEN_KB = 250
const PRESSES = 50

const benches: Bench[] = [
  {
    name: 'first screen',
    limit: `JavaScript and CSS before the first screen: at most ${FIRST_SCREEN_KB} kB gzip`,
    run: async () => ({
      measured: await withPage('production', firstScreenSize),
      reference: FIRST_SCREEN_KB,
      unit: 'kB',
      atMost: 1,
    }),
  },
  {
    name: 'sidebar search, median',
    limit: 'from key press to painted result: 5,000 chats at most twice 50',
    run: async () => ({ ...(await compareSearches(median)), unit: 'ms', atMost: 2 }),
  },
  {
    name: 'sidebar search, 95th percentile',
    limit: 'from key press to painted result: 5,000 chats at most twice 50',
    run: async () => ({ ...(await compareSearches(slowest)), unit: 'ms', atMost: 2 }),
  },
]

export default benches

/** Nobody answers there, and nobody has to: a page that names no service shows its sample chats behind the door. */
const silentService = { url: 'http://127.0.0.1:9', publicKey: 'none' }

/** Builds the page as `mode` has it and opens it in a browser of its own. */
async function withPage<T>(mode: string, work: (page: Page, url: string, folder: string) => Promise<T>) {
  const folder = await mkdtemp(join(tmpdir(), 'talvek-page-'))
  await buildPage(mode === 'production' ? silentService : null, { mode, outDir: folder })
  delete process.env.VITE_TALVEK_BACKEND_URL // or the next page would have it too
  delete process.env.VITE_TALVEK_BACKEND_KEY
  const server = await preview({
    logLevel: 'silent',
    preview: { port: 0, host: '127.0.0.1' },
    build: { outDir: folder },
  })
  const browser = await chromium.launch({ executablePath: findChromium() })
  try {
    const context = await browser.newContext({ viewport: { width: 1240, height: 800 } })
    const page = await context.newPage()
    return await work(page, server.resolvedUrls!.local[0], folder)
  } finally {
    await browser.close()
    await server.close()
    await rm(folder, { recursive: true })
  }
}

/** In kB, of everything the page asks for at the door until it rests. `start.bench.ts` weighs the start of those who are in. */
async function firstScreenSize(page: Page, url: string, folder: string) {
  const files = new Set<string>()
  page.on('request', (request) => {
    const { pathname } = new URL(request.url())
    if (/\.(js|css)$/.test(pathname)) files.add(pathname)
  })
  await page.goto(url, { waitUntil: 'networkidle' })
  const sizes = [...files].map((file) => gzipSync(readFileSync(join(folder, file))).length)
  return sizes.reduce((sum, size) => sum + size, 0) / 1000
}

let searches: Promise<{ few: number[]; many: number[] }> | undefined

async function compareSearches(summary: (times: number[]) => number) {
  searches ??= withPage('workshop', async (first, url) => {
    const second = await first.context().newPage()
    const few = await openList(first, `${url}_sidebar?chats=50`)
    const many = await openList(second, `${url}_sidebar?chats=5000`)
    // By turns: whatever else the machine does meanwhile slows both.
    for (let press = 0; press < PRESSES; press++) {
      await few.press(press)
      await many.press(press)
    }
    return { few: few.times, many: many.times }
  })
  const { few, many } = await searches
  return { measured: summary(many), reference: summary(few) }
}

// Titles end in numbers. This finds much, little and nothing, and takes it back.
const keys = ['1', '2', '3', '4', 'x', 'Backspace', 'Backspace', 'Backspace', 'Backspace', 'Backspace']

async function openList(page: Page, url: string) {
  await page.goto(url)
  await page.getByRole('textbox').focus()
  await page.evaluate(notePaints)
  const times: number[] = []
  return {
    times,
    async press(count: number) {
      await page.bringToFront()
      await page.keyboard.press(keys[count % keys.length])
      const painted = await page.waitForFunction((index) => paints[index], count)
      times.push(await painted.jsonValue())
    },
  }
}

/** In the page: milliseconds from each key press until its result was painted. */
declare const paints: number[]

function notePaints() {
  const paints: number[] = []
  Object.assign(globalThis, { paints })
  const note = ({ timeStamp }: KeyboardEvent) =>
    requestAnimationFrame(() => {
      // A message that is sent before the frame is drawn arrives after it.
      const { port1, port2 } = new MessageChannel()
      port1.addEventListener('message', () => paints.push(performance.now() - timeStamp))
      port1.start()
      port2.postMessage(null)
    })
  addEventListener('keydown', note, { capture: true })
}

const slowest = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length * 0.95)]
