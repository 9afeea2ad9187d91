import type { AiRoomOverview } from '../records/index.ts'

const FRESH_MS = 15_000

type Load = () => Promise<AiRoomOverview>
type Request = { begun: boolean; overview: Promise<AiRoomOverview> }

/** What screens show of a room that open one after another: loaded once for all of them. */
export function createOverviews({ now = Date.now }: { now?: (() => number) | undefined } = {}) {
  const cached = new Map<string, { overview: AiRoomOverview; at: number }>()
  const requests = new Map<string, Request>()
  const keyOf = (userId: string | null, roomId: string) => `${userId ?? 'local'}:${roomId}`

  function begin(key: string, load: Load): Promise<AiRoomOverview> {
    const running = requests.get(key)
    const request: Request = { begun: !running, overview: follow() }
    requests.set(key, request)
    return request.overview

    async function follow() {
      await running?.overview.catch(() => {})
      await Promise.resolve() // `request` is there from here on
      request.begun = true
      try {
        const overview = await load()
        // forgotten meanwhile, or asked for again: what it tells may be old
        if (requests.get(key) === request) cached.set(key, { overview, at: now() })
        return overview
      } finally {
        if (requests.get(key) === request) requests.delete(key)
      }
    }
  }

  return {
    /** At once, however old it is. */
    peek: (userId: string | null, roomId: string) => cached.get(keyOf(userId, roomId))?.overview,

    /** `force` asks for what is true from now on: a request under way may have been answered already. */
    async get(userId: string | null, roomId: string, load: Load, force = false): Promise<AiRoomOverview> {
      const key = keyOf(userId, roomId)
      const known = cached.get(key)
      if (!force && known && now() - known.at < FRESH_MS) return known.overview
      const running = requests.get(key)
      return running && !(force && running.begun) ? running.overview : begin(key, load)
    },

    /** After a change of the room, for everybody who has signed in here. */
    forget(roomId: string): void {
      for (const map of [cached, requests])
        for (const key of map.keys()) if (key.endsWith(`:${roomId}`)) map.delete(key)
    },
    forgetAll(): void {
      cached.clear()
      requests.clear()
    },
  }
}
