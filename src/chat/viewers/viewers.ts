// What is looked at over the whole window. There is one place for it: the next takes the place of the one before.
import { createStore } from 'zustand/vanilla'

import type { Layers } from '../layers.ts'

export type Viewed =
  /** A photo, with the others of its album. */
  | { kind: 'photos'; ids: readonly string[]; index: number }
  | { kind: 'video'; messageId: string }
  | { kind: 'document'; messageId: string }
  /** The player of a linked page. */
  | { kind: 'player'; url: string }

export type Viewers = ReturnType<typeof createViewers>

export function createViewers({ layers }: { layers: Layers }) {
  const store = createStore<{ viewed: Viewed | null }>(() => ({ viewed: null }))
  const close = () => store.setState({ viewed: null })
  layers.add('viewer', { isOpen: () => store.getState().viewed !== null, close })
  return {
    store,
    close,
    open(viewed: Viewed) {
      layers.makeWayFor('viewer')
      store.setState({ viewed })
    },
  }
}
