// Which films and video notes may move. Nothing that nobody can see, and nothing that rushes by.
import { createStore } from 'zustand/vanilla'

import type { Stills } from '../../media/video/stills.ts'
import { isVideoNote, type Message } from '../../messaging/index.ts'

/** Films and the one note that plays, together. */
const MOST = 3
const FAST_PX_PER_MS = 1.35
/** The list is looked at about this often while it moves. */
const LOOK_MS = 100
const REST_MS = 220

type State = {
  /** Ids of the films that play, and of the notes that may. */
  moving: ReadonlySet<string>
  /** All video notes in view, the newest first. */
  notes: readonly Message[]
}

export type Films = ReturnType<typeof createFilms>

export function createFilms({ now, stills }: { now: () => number; stills: Pick<Stills, 'inView'> }) {
  const store = createStore<State>(() => ({ moving: new Set(), notes: [] }))
  let seen: readonly Message[] = []
  let last = { top: 0, at: 0 }
  let resting: ReturnType<typeof setTimeout> | undefined

  /** A player that opens while the list runs would hold it up: what moves goes on, and nothing new begins. */
  function choose(pace: 'rests' | 'moves' | 'rushes') {
    const ready = seen.filter(({ kind, attachment }) => kind === 'video' && attachment?.localUri).toReversed()
    const notes = ready.filter(({ attachment }) => isVideoNote(attachment))
    const films = ready.filter((message) => !notes.includes(message))
    const wanted = [...films.slice(0, MOST - (notes.length ? 1 : 0)), ...notes].map(({ id }) => id)
    const before = store.getState().moving
    const may = { rests: () => true, moves: (id: string) => before.has(id), rushes: () => false }
    store.setState({ moving: new Set(wanted.filter(may[pace])), notes })
  }

  return {
    store,
    /** What stands in view now, the oldest first, and how far the list has been moved. */
    inView(messages: readonly Message[], top: number) {
      const at = now()
      const way = Math.abs(top - last.top)
      const isFast = way > FAST_PX_PER_MS * Math.min(LOOK_MS, Math.max(16, at - last.at))
      last = { top, at }
      seen = messages
      stills.inView(messages.map(({ id }) => id))
      if (way > 0) {
        clearTimeout(resting)
        resting = setTimeout(() => {
          resting = undefined
          choose('rests')
        }, REST_MS)
      }
      choose(isFast ? 'rushes' : resting === undefined ? 'rests' : 'moves')
    },
  }
}
