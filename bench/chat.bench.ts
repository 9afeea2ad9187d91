// How quick an open chat feels, each time beside a static page with the same markup: what the interface adds to it.
import type { Page } from 'playwright-core'
import { startPlayground, type PlaygroundOptions } from '../dev/playground/index.ts'
import { median, type Bench } from './bench.ts'
import { noteFrames, timeOf } from './frames.ts'

const TIMES = 300
const MESSAGES = 600
/** Few enough to pass them all slowly. */
const MOVING = 300
/** As many as the cache gives at once. */
const CACHED = 120

const benches: Bench[] = [
  {
    name: 'chat, key press',
    limit: `to the end of its frame, ${MESSAGES} messages shown: at most 4 ms more than on a static page`,
    run: () => compare(4, pressKey),
  },
  {
    name: 'chat, Enter',
    limit: 'to the end of the frame with the bubble: at most 8 ms more than adding its markup',
    run: () => compare(8, sendText),
  },
  {
    name: 'chat, opening another',
    limit: 'from the click to its newest 40 rows: at most 17 ms more than inserting their markup',
    run: () => compare(17, openChat),
  },
  {
    name: 'chat, opening another from the cache',
    limit: 'the same, when only the cache holds it: at most 17 ms more than its answer and the markup',
    run: () => compare(17, openCachedChat, { cached: true }),
  },
  {
    name: 'chat, opening the stickers',
    limit: 'all packs, to the end of the frame with its cells: at most 50 ms more than an empty panel',
    run: openStickers,
  },
  {
    name: 'chat, scrolling',
    limit: 'frames over 20 ms, moved by 200 px a frame: at most 1 percentage point more than a static page',
    run: () => withPages((pages) => scroll(pages, { step: 200, atMost: 1 })),
  },
  {
    name: 'chat, scrolling past emoji',
    limit: `${MOVING} rows of moving emoji and reactions, by 40 px a frame: at most 3 points more than their still pictures`,
    run: () =>
      withPages((pages) => scroll(pages, { step: 40, atMost: 3 }), { messages: MOVING, emoji: true }),
  },
]

export default benches

/** Does something in the interface and in its static twin by turns: other work of the machine slows both. */
async function compare(
  allowedMs: number,
  act: (pages: Pages, turn: number) => Promise<Pair>,
  options?: PlaygroundOptions,
) {
  const pairs = await withPages(async (pages) => {
    const found: Pair[] = []
    // Turn 0 has to come first and on fresh pages: that is when `sendText` and `openChat` teach
    // the twin to answer.
    for (let turn = 0; turn < TIMES; turn++) found.push(await act(pages, turn))
    return found
  }, options)
  // Medians of 9 ms and 6 ms give 3 ms more. Against an allowance of 4 that is 0.75 of the
  // reference, within `atMost: 1`.
  const measured = median(pairs.map(({ app }) => app)) - median(pairs.map(({ twin }) => twin))
  return { measured, reference: allowedMs, unit: 'ms more', atMost: 1 }
}

type Pages = { app: Page; twin: Page }
/** Milliseconds. */
type Pair = { app: number; twin: number }

async function withPages<T>(work: (pages: Pages) => Promise<T>, options?: PlaygroundOptions): Promise<T> {
  const playground = await startPlayground()
  try {
    const app = await playground.open({ messages: MESSAGES, ...options })
    // The twin is a copy of this moment, so all rows must stand before it is made: 120 from the
    // cache, 300 with emoji, otherwise 600, as `allRows` falls back to `MESSAGES` on undefined.
    await allRows(app, options?.cached ? CACHED : options?.messages)
    const twin = await playground.newPage()
    await copyMarkup(app, twin)
    for (const page of [app, twin]) await noteFrames(page)
    return await work({ app, twin })
  } finally {
    await playground.close()
  }
}

/** What one page shows, without the interface behind it. */
async function copyMarkup(app: Page, twin: Page) {
  const { html, css } = await app.evaluate(() => {
    const sheets = [...document.styleSheets, ...document.adoptedStyleSheets]
    // Taken from the parsed sheets, because rules that a script inserted or adopted are not in the
    // markup. They go to the twin as one style element, which is why the old ones are removed
    // below.
    const rules = sheets.flatMap(({ cssRules }) => Array.from(cssRules, ({ cssText }) => cssText))
    const page = document.documentElement.cloneNode(true) as HTMLElement
    for (const element of page.querySelectorAll('script, style, link')) element.remove()
    // Writes the full address into the attribute: a relative one would be resolved against the
    // twin's own address, not the app's.
    for (const picture of page.querySelectorAll('img')) picture.src = new URL(picture.src, location.href).href
    return { html: page.outerHTML, css: rules.join('\n') }
  })
  await twin.setContent(html.replace('</head>', `<style>${css}</style></head>`))
}

const FIELD = '#ruvo-composer-input'

async function pressKey({ app, twin }: Pages, turn: number): Promise<Pair> {
  // Typing and deleting by turns keeps the field at one character or none, so that late turns do
  // the same work as early ones.
  const key = turn % 2 ? 'Backspace' : 'a'
  const time = async (page: Page) => {
    await page.focus(FIELD)
    return timeOf(page, 'keydown', () => page.keyboard.press(key))
  }
  return { app: await time(app), twin: await time(twin) }
}

async function sendText({ app, twin }: Pages, turn: number): Promise<Pair> {
  // Once for all turns: a second listener would add two bubbles for one Enter.
  if (!turn) await twin.evaluate(answerWithMarkup)
  // The bubble this turn adds: the 601st at turn 0, the 602nd at turn 1. Both lists keep what
  // earlier turns sent, so they must grow by exactly one row a turn, or the wait ends too early or
  // not at all.
  const sign = `article:nth-child(${MESSAGES + turn + 1})`
  const time = async (page: Page) => {
    await page.fill(FIELD, 'Хорошо, вечером приедем')
    return timeOf(page, 'keydown', () => page.keyboard.press('Enter'), sign)
  }
  return { app: await time(app), twin: await time(twin) }
}

function answerWithMarkup() {
  const field = document.querySelector('textarea')!
  const list = document.querySelector('[role=feed]')!
  field.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter') return
    event.preventDefault()
    list.append(list.lastElementChild!.cloneNode(true))
    field.value = ''
  })
}

const allRows = (page: Page, count = MESSAGES) =>
  page.waitForFunction((rows) => document.querySelectorAll('article').length === rows, count)

async function openChat({ app, twin }: Pages, turn: number, rows = MESSAGES): Promise<Pair> {
  if (!turn) await twin.evaluate(openWithMarkup)
  // By turns: two chats that both stand in view.
  const index = turn % 2 ? 1 : 2
  // Names the chat, so the rows of the one shown before cannot end the wait. Opening the same chat
  // twice in a row would, as its rows are already there.
  const sign = `article[data-message^="chat${index}-"]`
  const time = async (page: Page) => {
    // Found before the clock starts, and clicked by coordinates, so that looking for the row is
    // not part of the time.
    const { x, y, width, height } = (await page.locator('aside li').nth(index).boundingBox())!
    const click = () => page.mouse.click(x + width / 2, y + height / 2)
    const ms = await timeOf(page, 'click', click, sign)
    // The older rows arrive after the measured frame. Without this wait their insertion could fall
    // into the next measurement.
    await allRows(page, rows)
    return ms
  }
  return { app: await time(app), twin: await time(twin) }
}

/** The newest rows of a chat at once, the others a moment later. */
function openWithMarkup() {
  const list = document.querySelector('[role=feed]')!
  // Kept from the first chat, before any click. Each opening makes its rows from this copy by
  // changing the chat's number in it, so the twin does the work of inserting and nothing else.
  const markup = Array.from(list.children, ({ outerHTML }) => outerHTML)
  addEventListener('click', ({ target }) => {
    const row = (target as Element).closest('li')!
    const index = [...row.parentElement!.children].indexOf(row)
    const rows = markup.map((html) => html.replaceAll('chat0-', `chat${index}-`))
    list.innerHTML = rows.slice(-40).join('')
    setTimeout(() => list.insertAdjacentHTML('afterbegin', rows.slice(0, -40).join('')), 100)
  })
}

async function openCachedChat(pages: Pages, turn: number): Promise<Pair> {
  const { app, twin } = await openChat(pages, turn, CACHED)
  // The twin has no cache to ask, so the app's latest answer time is added to its side. With 30 ms
  // in the app, 12 in the twin and an answer of 8, the pair is 30 and 20.
  const answer = await pages.app.evaluate(() => (Reflect.get(globalThis, 'cacheAnswers') as number[]).at(-1)!)
  return { app, twin: twin + answer }
}

const PANEL_KEY = 'button[aria-expanded]'
const OPENINGS = 60

/** The same panel twice: one with all packs, one whose content is left out. */
async function openStickers() {
  const playground = await startPlayground()
  try {
    const [full, empty] = await Promise.all([
      playground.open({ messages: 60 }),
      playground.open({ messages: 60 }),
    ])
    // Hides whatever follows the header, so this panel still opens and closes but has no content
    // to lay out or paint.
    await empty.addStyleTag({ content: 'section > header ~ * { display: none !important }' })
    for (const page of [full, empty]) {
      await noteFrames(page)
      await page.click(PANEL_KEY)
    }
    // One opening ahead of the timed ones, so that the first loading of the pictures is not
    // measured.
    await full.getByRole('tab').nth(1).click()
    await full.locator('[data-row] img').first().waitFor()
    // Both panels must be closed before the first turn, because the same button opens and closes
    // them.
    for (const page of [full, empty]) await page.click(PANEL_KEY)

    const time = async (page: Page, sign: string) => {
      const ms = await timeOf(page, 'click', () => page.click(PANEL_KEY), sign)
      // Closes it again, unmeasured; otherwise the next timed click would close the panel instead
      // of opening it.
      await page.click(PANEL_KEY)
      return ms
    }
    const more: number[] = []
    for (let turn = 0; turn < OPENINGS; turn++)
      more.push((await time(full, '[data-row] img')) - (await time(empty, 'section > header')))
    return { measured: median(more), reference: 50, unit: 'ms more', atMost: 1 }
  } finally {
    await playground.close()
  }
}

const RUNS = 6

async function scroll({ app, twin }: Pages, { step, atMost }: { step: number; atMost: number }) {
  const slow = { app: 0, twin: 0 }
  for (let run = 0; run < RUNS; run++) {
    slow.app += await app.evaluate(slowFrames, { count: TIMES, step })
    slow.twin += await twin.evaluate(slowFrames, { count: TIMES, step })
  }
  // In percent of 6 * 300 = 1,800 frames: 27 slow ones in the app are 1.5, 9 in the twin are 0.5,
  // so the difference is 1 point.
  const share = (count: number) => (100 * count) / (RUNS * TIMES)
  return { measured: share(slow.app) - share(slow.twin), reference: atMost, unit: 'points more', atMost: 1 }
}

/** Up and down the list; tells how many frames took longer than 20 ms. */
async function slowFrames({ count, step: px }: { count: number; step: number }) {
  const scroller = document.querySelector('[role=feed]')!.parentElement!
  const frame = () => new Promise<number>((resolve) => void requestAnimationFrame(resolve))
  let slow = 0
  let step = -px
  let before = await frame()
  for (let moved = 0; moved < count; moved++) {
    const { scrollTop } = scroller
    scroller.scrollTop += step
    // Nothing moved, so an end of the list is reached and the way goes back. The last step before
    // it may be shorter, as the browser stops at the edge.
    if (scroller.scrollTop === scrollTop) step = -step
    const now = await frame()
    // At 60 Hz a frame takes about 16.7 ms, so 20 leaves room for jitter, while one missed frame
    // makes about 33 and counts.
    if (now - before > 20) slow++
    before = now
  }
  return slow
}
