// Remembers a few previews for one person, and asks for new ones politely.
import type { LinkPreview } from './preview.ts'

const REMEMBERED = 12
const FOUND_MS = 5 * 60_000
const FAILED_MS = 30_000
const AT_ONCE = 2
const WAITING = 24

type Fetch = (url: string, owner: string) => Promise<LinkPreview | null>
type Job = { url: string; answer: (preview: LinkPreview | null) => void }

/**
 * A question goes from `get` into the queue, from there to `run`, and each finished one starts the
 * next. Whoever asks for the same address meanwhile shares its promise.
 */
export function createLinkPreviewCache({ fetch, now }: { fetch: Fetch; now: () => number }) {
  let owner = ''
  /** Rises with each reset: what began before it is nobody's answer. */
  let generation = 0
  let running = 0
  const jobs: Job[] = []
  const results = new Map<string, { preview: LinkPreview | null; expires: number }>()
  const underWay = new Map<string, Promise<LinkPreview | null>>()

  // Requests already running are not broken off: they still count in `running`, and their answers
  // become null.
  function reset(next = '') {
    owner = next
    generation += 1
    results.clear()
    underWay.clear()
    for (const { answer } of jobs.splice(0)) answer(null)
  }

  function remember(url: string, preview: LinkPreview | null) {
    // A Map keeps the order of insertion, so deleting first moves the address to the end, and the
    // loop below drops from the front.
    results.delete(url)
    results.set(url, { preview, expires: now() + (preview ? FOUND_MS : FAILED_MS) })
    for (const oldest of results.keys()) if (results.size > REMEMBERED) results.delete(oldest)
  }

  async function run({ url, answer }: Job) {
    const began = generation
    running += 1
    const preview = await fetch(url, owner).catch(() => null)
    running -= 1
    // After a reset, `underWay` may hold a newer promise for the same address, which this run must
    // not delete.
    const isCurrent = began === generation
    if (isCurrent) {
      remember(url, preview)
      underWay.delete(url)
    }
    answer(isCurrent ? preview : null)
    startNext()
  }

  function startNext() {
    while (running < AT_ONCE) {
      const job = jobs.shift()
      if (!job) return
      void run(job)
    }
  }

  return {
    reset,
    async get(url: string, wantedBy: string): Promise<LinkPreview | null> {
      if (wantedBy !== owner) reset(wantedBy)
      const known = results.get(url)
      if (known && known.expires > now()) {
        // Moves it to the newest place, but leaves its expiry as it was.
        results.delete(url)
        results.set(url, known)
        return known.preview
      }
      const shared = underWay.get(url)
      if (shared) return shared
      // A refusal for want of room is not remembered, so the next call may try again.
      if (jobs.length >= WAITING) return null
      const answer = new Promise<LinkPreview | null>((resolve) => {
        jobs.push({ url, answer: resolve })
      })
      underWay.set(url, answer)
      startNext()
      return answer
    },
  }
}
