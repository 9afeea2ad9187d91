// Pictures reach their room also when nobody was there as they were made: what the service still has is looked for,
// and each picture is tried a few times, one after another.
import type { BrainImageResult } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { ImageDeliveryStatus } from '../tasks/cards.ts'
import type { SavedImage, SavedImagePage } from './savedImages.ts'

const ATTEMPTS = 3
/**
 * Multiplied by the number of failures so far: 5 seconds after the first, 10 after the second, and
 * no further try after the third.
 */
const AGAIN_MS = 5_000
/**
 * The pause between two searches when all went well.
 */
const LOOK_MS = 30_000

type Entry = {
  load: () => Promise<BrainImageResult | null>
  attempts: number
  status: ImageDeliveryStatus
  pending: Promise<void>
  timer?: ReturnType<typeof setTimeout>
}

export function createImageDeliveryRecovery({
  deliver,
  current,
  update,
}: {
  deliver: (image: BrainImageResult) => Promise<void>
  current: () => boolean
  update: (operationId: string, status: ImageDeliveryStatus) => void
}) {
  // Entries stay after delivery, which is how a picture seen again later is known and not
  // delivered anew.
  const entries = new Map<string, Entry>()
  let isStopped = false
  // The end of one chain for all pictures: each attempt is appended here and begins when the one
  // before it has ended.
  let tail = Promise.resolve()
  const goesOn = () => !isStopped && current()

  function set(id: string, entry: Entry, status: ImageDeliveryStatus) {
    entry.status = status
    update(id, status)
  }

  async function attempt(id: string, entry: Entry) {
    if (!goesOn()) return
    try {
      const image = await entry.load()
      if (!goesOn()) return
      // Null from `load` means that nothing is left to deliver, and the picture counts as
      // delivered.
      if (image) {
        set(id, entry, 'delivering')
        await deliver(image)
      }
      if (goesOn()) set(id, entry, 'delivered')
    } catch {
      // Once stopped or under another account, a failure is neither reported nor tried again.
      if (!goesOn()) return
      const isLast = entry.attempts >= ATTEMPTS
      set(id, entry, isLast ? 'unavailable' : 'retrying')
      // The wait is outside the chain, so other pictures have their turn meanwhile; the next
      // attempt joins at the end.
      if (!isLast) entry.timer = setTimeout(() => run(id, entry), AGAIN_MS * entry.attempts)
    }
  }

  function run(id: string, entry: Entry) {
    if (!goesOn()) return
    // Counted before the attempt, so that its catch sees 1 after the first failure.
    entry.attempts++
    set(id, entry, 'checking')
    entry.pending = tail = tail.then(() => attempt(id, entry))
  }

  return {
    /** Ends with the attempt that is under way. However often it is seen, a picture is followed once. */
    observeResult(id: string, load: Entry['load']): Promise<void> {
      const known = entries.get(id)
      if (known) return known.pending
      const entry: Entry = { load, attempts: 0, status: 'checking', pending: tail }
      entries.set(id, entry)
      run(id, entry)
      return entry.pending
    },

    retry(id: string) {
      const entry = entries.get(id)
      // Only a picture that was given up can be started by hand; otherwise an attempt is still to
      // come or has succeeded. The count starts over, which allows three new attempts.
      if (entry?.status !== 'unavailable') return
      entry.attempts = 0
      run(id, entry)
    },

    stop() {
      isStopped = true
      for (const { timer } of entries.values()) clearTimeout(timer)
    },
  }
}

export function createImageResultDiscovery({
  list,
  observe,
  current,
  unavailable,
}: {
  list: (cursor: string | null) => Promise<SavedImagePage>
  observe: (item: SavedImage) => Promise<void>
  current: () => boolean
  /** Whether it has given up looking. */
  unavailable: (isSo: boolean) => void
}) {
  let isStopped = false
  let isRunning = false
  let failures = 0
  /** After a failure it goes on where it was. */
  let cursor: string | null = null
  let timer: ReturnType<typeof setTimeout> | undefined
  const goesOn = () => !isStopped && current()

  async function readAll() {
    do {
      const { items, nextCursor } = await list(cursor)
      for (const item of items) {
        // Leaving in the middle of a page keeps the cursor where it was.
        if (!goesOn()) return
        await observe(item)
      }
      // Moves on only when the whole page has been observed. If something fails midway, the page
      // is read again, so `observe` has to bear seeing an item twice. After the last page it is
      // null, and the next search begins at the front.
      cursor = nextCursor
    } while (cursor && goesOn())
  }

  async function sweep() {
    // One sweep at a time, as they share the cursor and the count of failures.
    if (isRunning || !goesOn()) return
    isRunning = true
    clearTimeout(timer)
    // A failure becomes `false` here, so a sweep can be started without anyone catching its
    // errors.
    const isRead = await readAll().then(
      () => true,
      () => false,
    )
    isRunning = false
    if (!goesOn()) return
    failures = isRead ? 0 : failures + 1
    const isOver = failures >= ATTEMPTS
    unavailable(isOver)
    // After the third failure in a row no timer is set, and only `retry` starts the search again.
    if (!isOver) timer = setTimeout(() => void sweep(), failures ? AGAIN_MS * failures : LOOK_MS)
  }

  return {
    start: () => void sweep(),
    retry() {
      // The sweep under way keeps its cursor; resetting it now would disturb the reading of pages.
      if (isRunning) return
      failures = 0
      cursor = null
      void sweep()
    },
    stop() {
      isStopped = true
      clearTimeout(timer)
    },
  }
}
