// What stands on screen right now: it is kept in memory, counts as read, and has a date.
import { createStore } from 'zustand/vanilla'

import type { MessengerActions } from '../../messaging/index.ts'
import type { Reading } from './reading.ts'
import type { TimelineRow } from './rows.ts'

const DATE_MS = 700

export type Viewport = ReturnType<typeof createViewport>

export function createViewport({
  conversationId,
  userId,
  messenger,
  reading,
}: {
  conversationId: string
  userId: string
  messenger: Pick<MessengerActions, 'setHistoryViewport'>
  reading: Reading
}) {
  /** The day that is read while its own chip is out of sight. */
  const store = createStore<{ floatingDate: string | null }>(() => ({ floatingDate: null }))
  let fading: ReturnType<typeof setTimeout> | undefined

  return {
    store,

    /** From the oldest to the newest. */
    inView(rows: readonly TimelineRow[]) {
      const messages = rows.flatMap(({ message, album }) => album?.filter(isLoaded) ?? [message])
      messenger.setHistoryViewport(
        conversationId,
        messages.map(({ id }) => id),
      )
      reading.inView(messages.filter(({ senderId }) => senderId !== userId).map(({ id }) => id))
    },

    /** While somebody moves the list away from its end. */
    scrolledTo([oldest]: readonly TimelineRow[]) {
      const floatingDate = oldest && !oldest.startsDay ? oldest.message.createdAt : null
      if (floatingDate !== store.getState().floatingDate) store.setState({ floatingDate })
      clearTimeout(fading)
      fading = setTimeout(() => store.setState({ floatingDate: null }), DATE_MS)
    },
  }
}

const isLoaded = ({ albumPlaceholder }: { albumPlaceholder?: true }) => !albumPlaceholder
