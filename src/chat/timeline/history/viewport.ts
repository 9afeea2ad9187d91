// What stands on screen right now: it is kept in memory, counts as read, and has a date.
import { createStore } from 'zustand/vanilla'

import type { MessengerActions } from '../../../messaging/index.ts'
import type { Files } from '../../media/files.ts'
import type { Reading } from './reading.ts'
import type { TimelineRow } from '../rows/rows.ts'

const DATE_MS = 700

export type Viewport = ReturnType<typeof createViewport>

export function createViewport({
  conversationId,
  userId,
  messenger,
  reading,
  files,
  isLookedAt,
}: {
  conversationId: string
  userId: string
  messenger: Pick<MessengerActions, 'setHistoryViewport'>
  reading: Reading
  files: Pick<Files, 'inView'>
  isLookedAt: () => boolean
}) {
  /** The day that is read while its own chip is out of sight. */
  const store = createStore<{ floatingDate: string | null }>(() => ({ floatingDate: null }))
  /** The oldest row that passed since somebody came to the end of the list. */
  let passedFrom: string | undefined
  let middle: string | undefined
  let fading: ReturnType<typeof setTimeout> | undefined

  return {
    store,
    /** The message that stands in the middle. */
    middle: () => middle,

    /** The rows from `first` up to `end` are in view. */
    inView(rows: readonly TimelineRow[], first: number, end: number, atNewest: boolean) {
      middle = rows[(first + end) >> 1]?.message.id
      const shown = messagesOf(rows.slice(first, end))
      messenger.setHistoryViewport(conversationId, shown.map(idOf))
      files.inView(shown)
      // Whoever looks at the end of the list sees all that comes in, even if it passes quickly.
      const passed = atNewest && isLookedAt() ? rows.findIndex(({ key }) => key === passedFrom) : -1
      const from = passed < 0 ? first : Math.min(first, passed)
      passedFrom = rows[from]?.key
      const seen = messagesOf(rows.slice(from, end))
      reading.inView(seen.filter(({ senderId }) => senderId !== userId).map(idOf))
    },

    /** While somebody moves the list away from its end. */
    scrolledTo(oldest: TimelineRow | undefined) {
      const floatingDate = oldest && !oldest.startsDay ? oldest.message.createdAt : null
      if (floatingDate !== store.getState().floatingDate) store.setState({ floatingDate })
      clearTimeout(fading)
      fading = setTimeout(() => store.setState({ floatingDate: null }), DATE_MS)
    },
  }
}

const idOf = ({ id }: { id: string }) => id
const messagesOf = (rows: readonly TimelineRow[]) =>
  rows.flatMap(
    ({ message, album, call }) =>
      album?.filter(({ albumPlaceholder }) => !albumPlaceholder) ?? (call ? [] : [message]),
  )
