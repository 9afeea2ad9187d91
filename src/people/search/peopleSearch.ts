// Looks for people while somebody types: once they pause, and only for what stands in the field now.
import { createStore } from 'zustand/vanilla'
import { withoutCapitals } from '../../messaging/profiles/index.ts'

const SHORTEST = 2

export type PeopleSearch = ReturnType<typeof createPeopleSearch>

type State = {
  /** The field as typed. */
  text: string
  /** What is looked for: blanks around it and capitals make no difference. */
  query: string
  phase: 'tooShort' | 'searching' | 'answered' | 'failed'
}

export function createPeopleSearch({
  search,
  pauseMs = 280,
}: {
  search: (query: string) => Promise<void>
  pauseMs?: number
}) {
  const store = createStore<State>(() => ({ text: '', query: '', phase: 'tooShort' }))
  let run = 0
  let pause: ReturnType<typeof setTimeout> | undefined

  function stop() {
    run += 1
    clearTimeout(pause)
  }

  function start() {
    stop()
    const { query } = store.getState()
    const longEnough = query.replace(/^@/, '').length >= SHORTEST
    store.setState({ phase: longEnough ? 'searching' : 'tooShort' })
    if (!longEnough) return

    const mine = run
    const end = (phase: State['phase']) => {
      if (mine === run) store.setState({ phase })
    }
    pause = setTimeout(() => {
      search(query).then(
        () => end('answered'),
        () => end('failed'),
      )
    }, pauseMs)
  }

  return {
    store,
    type(text: string) {
      const query = withoutCapitals(text.trim())
      const same = query === store.getState().query
      store.setState({ text, query })
      if (!same) start()
    },
    retry: start,
    /** While the field is out of sight nothing is asked; a question that was cut off is asked again. */
    show() {
      if (store.getState().phase === 'searching') start()
      return stop
    },
  }
}
