// A chat full of photos that lie on this computer, in a real window without a line to the service.
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { startCache } from '../app/cache/index.ts'
import { openWorld, register } from '../e2e/world.ts'
import { mediaKey } from '../src/messaging/cache/media/mediaIds.ts'
import { createCacheSessions } from '../src/messaging/cache/index.ts'
import type { Conversation, Message } from '../src/messaging/types.ts'
import { median, type Bench } from './bench.ts'

/** Each is opened once: the second time its pictures are in memory. */
const CHATS = 9
/**
 * Has to be a multiple of ten, like LONGEST, so that the last album of a chat is whole.
 */
const IN_CHAT = 60
/** A window of the longest chat holds so many. */
const WINDOW = 600
const LONGEST = 2000
const MB = 1024 ** 2
/** Pictures that are out of sight keep their pixels for some seconds. */
const SETTLING_MS = 10_000

const benches: Bench[] = [
  {
    name: 'photos, opening a chat',
    limit:
      'from the cache, from the click to the last picture in view: at most 50 ms more than a static page with the same pictures',
    async run() {
      const { opening } = await measureOnce()
      return { measured: opening, reference: 50, unit: 'ms more', atMost: 1 }
    },
  },
  {
    name: 'photos, memory after scrolling',
    limit: `private memory of the page after ${LONGEST} photos: at most 60 MB more than after ${WINDOW}`,
    async run() {
      const { memory } = await measureOnce()
      return { measured: memory / MB, reference: 60, unit: 'MB more', atMost: 1 }
    },
  },
]

export default benches

/**
 * Holds the promise and not the result, so both benches share one run of measure even if the
 * second asks before the first is done. A failed run is kept too and fails both.
 */
let figures: ReturnType<typeof measure> | undefined
const measureOnce = () => (figures ??= measure())

/**
 * Registers a person while the service can be reached, then closes the window and fills the cache
 * on disk from here. A second window of the same person is the one measured: first the openings of
 * the short chats, then memory in the long one.
 */
async function measure() {
  const world = await openWorld()
  try {
    const first = await world.openPerson('anna')
    await register(first.page, { login: 'anna2026', password: 'anna-password', name: 'Анна' })
    const pictures = await first.page.evaluate(paint)
    // The window is gone before another process writes to the cache in its folder.
    await first.quit()
    first.line.cut() // the service knows nothing of these chats
    // Only one person was registered in this world, so the first row is taken for hers.
    const [{ id }] = await world.service.query<{ id: string }>('select id from auth.users')
    await fillCache(join(first.userData, 'talvek'), id, pictures)

    const { page } = await world.openPerson('anna')
    const opening = await compareOpenings(page)
    // Chats count from 0, so CHATS is the index of the one after the short ones: the long chat,
    // which compareOpenings leaves unopened.
    await chatInList(page, CHATS).click()
    // Stops near photo 1,400, when about 600 have gone by. The second scroll goes on from there to
    // the oldest, and the difference is what the other 1,400 left behind.
    await page.evaluate(scrollUp, LONGEST - WINDOW)
    const before = await privateMemory(page)
    await page.evaluate(scrollUp, 0)
    return { opening, memory: (await privateMemory(page)) - before }
  } finally {
    await world.close()
  }
}

/** In the page: JPEG files as a phone makes them, only smaller. */
async function paint() {
  const canvas = new OffscreenCanvas(1280, 960)
  const brush = canvas.getContext('2d')!
  const files: string[] = []
  // Twelve pictures, one for every 30 degrees of hue.
  for (let hue = 0; hue < 360; hue += 30) {
    for (let spot = 0; spot < 400; spot++) {
      brush.fillStyle = `hsl(${hue + (spot % 60)} 60% ${30 + (spot % 50)}%)`
      // The remainders scatter the patches, but in the same way on each run: spot 14 lands at 78,
      // 854, since 14 times 97 is 1,358 and wraps at 1,280.
      brush.fillRect((spot * 97) % 1280, (spot * 61) % 960, 160, 120)
    }
    const blob = await canvas.convertToBlob({ type: 'image/jpeg' })
    const bytes = new Uint8Array(await blob.arrayBuffer())
    // Goes back as base64 text, which fillCache turns into bytes again. One character for each
    // byte is what btoa accepts.
    files.push(btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join('')))
  }
  return files
}

const chatId = (index: number) => `photos${index}`
const chatName = (index: number) => `Альбом № ${index}`
/**
 * The name is matched as a part of the text, so the index must stay a single digit: with a chat
 * 10, looking for chat 1 would find both. CHATS can therefore not go above 9.
 */
const chatInList = (page: Page, index: number) => page.locator('aside li', { hasText: chatName(index) })
const MIME = 'image/jpeg'
/** The same picture under an address of its own, for the static page. */
const twinOf = (messageId: string) => `${messageId}-twin`

/**
 * Writes chats, messages and picture files through the same cache code the app uses. The pictures
 * repeat in turn, so photo 14 gets file 2.
 */
async function fillCache(directory: string, userId: string, pictures: readonly string[]) {
  const worker = startCache({ directory })
  const sessions = createCacheSessions({ cache: worker.request, now: Date.now })
  const cache = (await sessions.selectLocalCacheActor(userId))!
  const files = pictures.map((base64) => Buffer.from(base64, 'base64'))
  const chats = Array.from({ length: CHATS + 1 }, (_, index) => chat(index, userId))
  for (const [index, { id }] of chats.entries()) {
    const photos = history(id, index < CHATS ? IN_CHAT : LONGEST, files)
    await cache.persist([chats[index]], { [id]: photos })
    for (const [at, photo] of photos.entries()) {
      const file = files[at % files.length]
      await cache.putMedia(photo.id, id, MIME, file)
      // Only the short chats are compared with a static page, so the long one needs no twins.
      if (index < CHATS) await cache.putMedia(twinOf(photo.id), id, MIME, file)
    }
  }
  // Awaited, so the worker has stopped before the next window opens the cache.
  await worker.stop()
}

/**
 * A higher index means an older chat, by a minute each. The id of the chat also serves as the id
 * of its other member.
 */
function chat(index: number, userId: string): Conversation {
  const id = chatId(index)
  const title = chatName(index)
  return {
    id,
    type: 'direct',
    title,
    avatar: 'А',
    memberCount: 2,
    unreadCount: 0,
    updatedAt: new Date(Date.now() - index * 60_000).toISOString(),
    lastMessage: 'Фото',
    lastMessageKind: 'image',
    members: [userId, id].map((member) => ({ id: member, handle: member, displayName: title })),
  }
}

/** Of every ten photos the last four are an album. */
function history(conversationId: string, count: number, files: readonly Buffer[]): Message[] {
  const size = { width: 1280, height: 960 }
  const idAt = (index: number) => `${conversationId}-${index}`
  return Array.from({ length: count }, (_, index) => {
    const id = idAt(index)
    // The album of each ten starts at its seventh photo. Index 17 gives 17 - 7 + 6 = 16, so it is
    // number 1 in the album of 16 to 19. Index 14 gives 16 as well, lies before it and stands
    // alone.
    const first = index - (index % 10) + 6
    const items = Array.from({ length: 4 }, (_, at) => ({ messageId: idAt(first + at), ...size }))
    const album = index < first ? undefined : { id: idAt(first), index: index - first, items }
    // The size is taken from the file that fillCache stores for this index, so both have to pick
    // it by the same remainder.
    const file = { id, kind: 'image', mimeType: MIME, size: files[index % files.length].length } as const
    return {
      id,
      conversationId,
      senderId: conversationId,
      plaintext: '',
      kind: 'image',
      createdAt: new Date(Date.now() - (count - index) * 60_000).toISOString(),
      status: 'read',
      attachment: { ...file, ...size, ...(album && { album }) },
    }
  })
}

async function compareOpenings(page: Page) {
  const more: number[] = []
  for (let index = 0; index < CHATS; index++) {
    // Pairs of the key a photo is stored under and the key of its twin, ready for replacing one by
    // the other in the markup.
    const twins = Array.from({ length: IN_CHAT }, (_, at) => `${chatId(index)}-${at}`).map((id) => [
      mediaKey(id, MIME),
      mediaKey(twinOf(id), MIME),
    ])
    // Not awaited yet: the function in the page first waits for the click that comes next, so
    // awaiting it here would stand still.
    const times = page.evaluate(timeOpening, { chat: chatId(index), twins })
    await chatInList(page, index).click()
    const { app, twin } = await times
    // Taken chat by chat: 180 ms in the app and 150 ms for the static page count as 30.
    more.push(app - twin)
  }
  return median(more)
}

/** In the page: from the next click until all is there, and how long the same markup takes by itself. */
async function timeOpening({ chat, twins }: { chat: string; twins: string[][] }) {
  // Rows that content-visibility skips do not count, nor does what lies above or below the window.
  const isInView = (element: Element) => {
    const { top, bottom } = element.getBoundingClientRect()
    return element.checkVisibility({ contentVisibilityAuto: true }) && bottom > 0 && top < innerHeight
  }
  /** Looks once a frame, and tells when the one that showed all has been drawn. */
  async function allShown(rows: () => Element[]) {
    const isThere = () => {
      const parts = rows().flatMap((row) => [...row.querySelectorAll('img, [role=progressbar]')])
      const shown = parts.filter(isInView)
      // A progress bar in view means that a picture is still to come. The length is checked
      // because every holds for an empty list, which would end the wait before the first row is
      // there.
      return shown.length > 0 && shown.every((part) => part instanceof HTMLImageElement && part.complete)
    }
    do await new Promise(requestAnimationFrame)
    while (!isThere())
    // Animation callbacks run before the frame is painted, and a timer set there comes in a later
    // task.
    await new Promise((resolve) => setTimeout(resolve))
    return performance.now()
  }

  const { timeStamp } = await new Promise<Event>((resolve) => {
    // Caught on the way down, before handlers on the element itself. The event's own time is on
    // the clock of performance.now, so the work of those handlers is counted.
    addEventListener('click', resolve, { capture: true, once: true })
  })
  // The dash ends the number of the chat, so rows of another chat with a longer number do not
  // match.
  const rowsOf = (root: ParentNode) => [...root.querySelectorAll(`article[data-message^="${chat}-"]`)]
  const app = (await allShown(() => rowsOf(document))) - timeStamp

  const scroller = document.querySelector('[role=feed]')!.parentElement!
  const { left, top, width, height } = scroller.getBoundingClientRect()
  // The markup as it stands now, with the twins' keys put in, so its pictures cannot come from
  // those just loaded.
  const markup = twins.reduce((html, [id, twin]) => html.replaceAll(id, twin), scroller.outerHTML)
  const still = document.createElement('div')
  // Lies exactly over the list, so the same rows are in view and isInView judges both alike.
  still.style.cssText = `position: fixed; z-index: 9; left: ${left}px; top: ${top}px; width: ${width}px; height: ${height}px`
  // Half a second for work left over from the opening, which would otherwise be added to the time
  // of the static page.
  await new Promise((resolve) => setTimeout(resolve, 500))
  const start = performance.now()
  document.body.append(still)
  still.innerHTML = markup
  const twin = (await allShown(() => rowsOf(still))) - start
  // Off again, or it would cover the list in the next round.
  still.remove()
  return { app, twin }
}

/** In the page: through the open chat, until the photo of this number stands at the top. */
async function scrollUp(number: number) {
  for (;;) {
    // Looked up again on each step, in case the list was drawn anew in the meantime.
    const scroller = document.querySelector('[role=feed]')!.parentElement!
    scroller.scrollTop -= 400
    await new Promise(requestAnimationFrame)
    const { left, top, width } = scroller.getBoundingClientRect()
    // The row is the one under a point in the middle, 150 px below the top edge. Where no article
    // lies there, the loop just scrolls on.
    const row = document
      .elementsFromPoint(left + width / 2, top + 150)
      .find((part) => part.matches('article'))
    // The digits at the end are the photo's number in the chat: photos9-1407 gives 1407.
    const shown = /\d+$/.exec(row?.getAttribute('data-message') ?? '')
    if (shown && Number(shown[0]) <= number + 10) return // a few of them share a row
  }
}

type MemoryEvent = {
  pid: number
  name: string
  args: { name?: string; dumps?: { process_totals?: { private_footprint_bytes: string } } }
}

/** In bytes, after all that can be given back was given back. */
async function privateMemory(page: Page) {
  await page.waitForTimeout(SETTLING_MS)
  // Tracing belongs to the whole browser, so the session is opened there and not on the page.
  const session = await page.context().browser()!.newBrowserCDPSession()
  const events: MemoryEvent[] = []
  // Both listeners are in place before tracing starts. The data come in pieces, and only the final
  // event says that there are no more.
  session.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as MemoryEvent[])))
  const ended = new Promise((resolve) => void session.once('Tracing.tracingComplete', resolve))
  const includedCategories = ['disabled-by-default-memory-infra']
  await session.send('Tracing.start', { traceConfig: { includedCategories, excludedCategories: ['*'] } })
  // Deterministic asks for a garbage collection before the dump.
  await session.send('Tracing.requestMemoryDump', { deterministic: true, levelOfDetail: 'background' })
  await session.send('Tracing.end')
  await ended
  await session.detach()
  // The dump knows processes only by number. Their names come in events of their own, which are
  // joined by pid here.
  const pages = events.filter(({ name, args }) => name === 'process_name' && args.name === 'Renderer')
  const sizes = events.flatMap(({ pid, args }) => {
    const { private_footprint_bytes: size } = args.dumps?.process_totals ?? {}
    // The size is written in hexadecimal: 1f400000 is 524,288,000 bytes, or 500 MB as counted
    // here.
    return size && pages.some((process) => process.pid === pid) ? [Number.parseInt(size, 16)] : []
  })
  // With several renderers the largest is taken for the page. There has to be at least one, since
  // Math.max of nothing is -Infinity.
  return Math.max(...sizes)
}
