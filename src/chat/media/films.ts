// Which films and video notes may move. Nothing that nobody can see, and nothing that rushes by.
import { createStore } from 'zustand/vanilla'

import type { Stills } from '../../media/video/stills.ts'
import { isVideoNote, type Message } from '../../messaging/index.ts'

/** Films and the one note that plays, together. */
const MOST = 3
const FAST_PX_PER_MS = 1.35
/** The list is looked at about this often while it moves. */
const LOOK_MS = 100
const CALM_MS = 220

type State = {
  /** Ids of the films that play. */
  films: ReadonlySet<string>
  /** All video notes in view, the newest first. */
  notes: readonly Message[]
  isCalm: boolean
}

export type Films = ReturnType<typeof createFilms>

export function createFilms({ now, stills }: { now: () => number; stills: Pick<Stills, 'inView'> }) {
  const store = createStore<State>(() => ({ films: new Set(), notes: [], isCalm: true }))
  let seen: readonly Message[] = []
  let last = { top: 0, at: 0 }
  let calming: ReturnType<typeof setTimeout> | undefined

  function choose() {
    const isCalm = calming === undefined
    const ready = seen.filter(({ kind, attachment }) => kind === 'video' && attachment?.localUri).toReversed()
    const notes = ready.filter(({ attachment }) => isVideoNote(attachment))
    const films = ready.filter((message) => !notes.includes(message)).map(({ id }) => id)
    const most = isCalm ? MOST - (notes.length ? 1 : 0) : 0
    store.setState({ films: new Set(films.slice(0, most)), notes, isCalm })
  }

  return {
    store,
    /** What stands in view now, the oldest first, and how far the list has been moved. */
    inView(messages: readonly Message[], top: number) {
      const at = now()
      const passed = Math.min(LOOK_MS, Math.max(16, at - last.at))
      const isFast = Math.abs(top - last.top) > FAST_PX_PER_MS * passed
      last = { top, at }
      seen = messages
      stills.inView(messages.map(({ id }) => id))
      if (isFast || calming !== undefined) {
        clearTimeout(calming)
        calming = setTimeout(() => {
          calming = undefined
          choose()
        }, CALM_MS)
      }
      choose()
    },
  }
}
