// What is looked at over the whole window. There is one place for it: the next takes the place of the one before.
import { createStore } from 'zustand/vanilla'

import type { Layers } from '../layers.ts'
import type { Playing } from '../media/playing.ts'

export type Viewed =
  /** A photo, with the others of its album. */
  | { kind: 'photos'; ids: readonly string[]; index: number }
  | { kind: 'video'; messageId: string }
  | OpenDocument
  /** The player of a linked page. */
  | { kind: 'player'; url: string; title: string }

export type OpenDocument = {
  kind: 'document'
  messageId: string
  name: string
  /** Of short texts. */
  text?: string | undefined
  uri?: string | undefined
  mimeType?: string | undefined
  size?: number | undefined
  /** Why there is nothing to show. */
  error?: string
  /** Gives the file back. */
  release?: () => void
}

export type Viewers = ReturnType<typeof createViewers>

const sounds = (viewed: Viewed | null) => viewed?.kind === 'video' || viewed?.kind === 'player'

export function createViewers({
  layers,
  playing,
  showAlert,
}: {
  layers: Layers
  playing: Pick<Playing, 'store' | 'isWaitingFor'>
  showAlert: (title: string, message?: string) => void
}) {
  const store = createStore<{ viewed: Viewed | null }>(() => ({ viewed: null }))
  const viewed = () => store.getState().viewed
  const isInCall = () => playing.isWaitingFor('call')

  function show(next: Viewed | null) {
    const before = viewed()
    if (before === next) return
    store.setState({ viewed: next })
    if (before?.kind === 'document') before.release?.()
  }
  const close = () => show(null)
  layers.add('viewer', { isOpen: () => viewed() !== null, close })
  playing.store.subscribe(() => {
    if (sounds(viewed()) && isInCall()) close()
  })

  return {
    store,
    close,
    open(next: Viewed) {
      if (sounds(next) && isInCall())
        return showAlert('Идёт звонок', 'Видео можно открыть после завершения разговора.')
      layers.makeWayFor('viewer')
      show(next)
    },
  }
}
