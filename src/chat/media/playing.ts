// Whether media may play in an open chat right now. Whoever is in the way says so; none of them knows the players.
import { createStore, type StoreApi } from 'zustand/vanilla'

/** Silent films in the list, emoji and stickers, video notes, and voice messages. */
type Players = { videos: boolean; pictures: boolean; notes: boolean; voice: boolean }

const NONE = { videos: false, pictures: false, notes: false, voice: false }

/** What may still play beside each. */
const beside = {
  /** The chat is covered, or the machine sleeps. */
  hidden: NONE,
  call: NONE,
  recordingNote: NONE,
  /** The window is minimised or in the tray: one can still listen. */
  unseen: { videos: false, pictures: false, notes: true, voice: true },
  recordingVoice: { videos: true, pictures: true, notes: true, voice: false },
  /** A menu, a sheet or a viewer lies over the list. */
  overlay: { videos: false, pictures: true, notes: false, voice: true },
  /** Emoji and stickers move there. */
  panel: { videos: false, pictures: true, notes: true, voice: true },
} satisfies Record<string, Players>

export type InTheWay = keyof typeof beside

const BACK_MS = 220

export type Playing = ReturnType<typeof createPlaying>

export function createPlaying() {
  const store = createStore<Players>(() => NONE)
  const present = new Set<{ reason: InTheWay }>()
  let returning: ReturnType<typeof setTimeout> | undefined

  const may = (player: keyof Players) => [...present].every(({ reason }) => beside[reason][player])
  const allowed = (): Players => ({
    videos: may('videos'),
    pictures: may('pictures'),
    notes: may('notes'),
    voice: may('voice'),
  })

  /** Silence is there at once; what may play again waits until nothing moves any more. */
  function settle() {
    clearTimeout(returning)
    const [now, next] = [store.getState(), allowed()]
    store.setState({
      videos: now.videos && next.videos,
      pictures: now.pictures && next.pictures,
      notes: now.notes && next.notes,
      voice: now.voice && next.voice,
    })
    returning = setTimeout(() => store.setState(allowed()), BACK_MS)
  }

  /** Somebody is in the way until the answer is called. */
  function waitFor(reason: InTheWay): () => void {
    const mine = { reason }
    present.add(mine)
    settle()
    return () => {
      if (present.delete(mine)) settle()
    }
  }

  return {
    store,
    waitFor,
    isWaitingFor: (reason: InTheWay) => [...present].some((one) => one.reason === reason),

    /** In the way for as long as this holds of a part's state. */
    waitWhile<State>(reason: InTheWay, part: { store: StoreApi<State> }, holds: (state: State) => boolean) {
      let done: (() => void) | null = null
      const look = (state: State) => {
        if (holds(state)) done ??= waitFor(reason)
        else {
          done?.()
          done = null
        }
      }
      look(part.store.getState())
      part.store.subscribe(look)
    },
  }
}
