// The messages that somebody has chosen to do something with all at once.
import { createStore } from 'zustand/vanilla'

import type { Message } from '../../messaging/index.ts'
import type { Layers } from '../layers.ts'
import { callRowId, isCallRow, selectTimelineRow } from '../timeline/rows/calls.ts'

/** A message, or the row of a call. */
type Choice = Pick<Message, 'id'> & { status?: Message['status'] }

const NOTHING: ReadonlySet<string> = new Set()

export function createSelection({ layers }: { layers: Layers }) {
  const store = createStore<{ ids: ReadonlySet<string> }>(() => ({ ids: NOTHING }))
  const ids = () => store.getState().ids

  const clear = () => store.setState({ ids: NOTHING })
  layers.add('selection', { isOpen: () => ids().size > 0, close: clear })

  function keepOnly(calls: boolean, there: readonly string[]) {
    if (!ids().size) return
    const known = new Set(there)
    const next = [...ids()].filter((id) => isCallRow(id) !== calls || known.has(id))
    if (next.length < ids().size) store.setState({ ids: new Set(next) })
  }

  return {
    store,
    clear,

    /** What is still on its way can't be chosen. */
    start({ id, status }: Choice) {
      if (status === 'sending') return
      layers.makeWayFor('selection')
      store.setState({ ids: selectTimelineRow(ids(), id, true) })
    },

    toggle({ id, status }: Choice) {
      if (status === 'sending') return
      store.setState({ ids: selectTimelineRow(ids(), id) })
    },

    /** Messages may go while they are chosen, and so may calls. */
    messagesChanged: (messages: readonly Message[]) =>
      keepOnly(
        false,
        messages.map(({ id }) => id),
      ),
    callsChanged: (calls: readonly { id: string }[]) =>
      keepOnly(
        true,
        calls.map(({ id }) => callRowId(id)),
      ),
  }
}
