// The messages that somebody has chosen to do something with all at once.
import { createStore } from 'zustand/vanilla'

import type { Message } from '../../messaging/index.ts'
import type { Layers } from '../layers.ts'

const NOTHING: ReadonlySet<string> = new Set()

export function createSelection({ layers }: { layers: Layers }) {
  const store = createStore<{ ids: ReadonlySet<string> }>(() => ({ ids: NOTHING }))
  const ids = () => store.getState().ids

  const clear = () => store.setState({ ids: NOTHING })
  layers.add('selection', { isOpen: () => ids().size > 0, close: clear })

  return {
    store,
    clear,

    /** What is still on its way can't be chosen. */
    start({ id, status }: Message) {
      if (status === 'sending') return
      layers.makeWayFor('selection')
      store.setState({ ids: new Set(ids()).add(id) })
    },

    toggle({ id, status }: Message) {
      if (status === 'sending') return
      const next = new Set(ids())
      if (!next.delete(id)) next.add(id)
      store.setState({ ids: next })
    },

    /** Messages may go while they are chosen. */
    messagesChanged(messages: readonly Message[]) {
      if (!ids().size) return
      const there = messages.filter(({ id }) => ids().has(id))
      if (there.length < ids().size) store.setState({ ids: new Set(there.map(({ id }) => id)) })
    },
  }
}
