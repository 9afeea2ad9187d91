// What is looked at over the whole window. There is one place for it: the next takes the place of the one before.
import { createStore } from 'zustand/vanilla'

import type { Layers } from '../layers.ts'

export type Viewed =
  /** A photo, with the others of its album. */
  | { kind: 'photos'; ids: readonly string[]; index: number }
  | { kind: 'video'; messageId: string }
  | OpenDocument
  /** The player of a linked page. */
  | { kind: 'player'; url: string }

export type OpenDocument = {
  kind: 'document'
  messageId: string
  name: string
  /** Of short texts. */
  text?: string | undefined
  uri?: string | undefined
  mimeType?: string | undefined
  /** Why there is nothing to show. */
  error?: string
  /** Gives the file back. */
  release?: () => void
}

export type Viewers = ReturnType<typeof createViewers>

export function createViewers({ layers }: { layers: Layers }) {
  const store = createStore<{ viewed: Viewed | null }>(() => ({ viewed: null }))
  function show(viewed: Viewed | null) {
    const before = store.getState().viewed
    store.setState({ viewed })
    if (before?.kind === 'document') before.release?.()
  }
  const close = () => show(null)
  layers.add('viewer', { isOpen: () => store.getState().viewed !== null, close })
  return {
    store,
    close,
    open(viewed: Viewed) {
      layers.makeWayFor('viewer')
      show(viewed)
    },
  }
}
