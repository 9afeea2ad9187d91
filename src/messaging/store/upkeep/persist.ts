// Writes what changed on screen into the cache, a moment later, however busy the chats are.
import type { StoreApi } from 'zustand/vanilla'

import { inBackground, type Matter } from '../../../lib/work/matter.ts'
import type { LocalCache } from '../../cache/index.ts'
import type { Message, MessengerState } from '../../types.ts'

const AFTER_CHANGE_MS = 700

export function keepPersisted({
  store,
  matter,
  cache,
}: {
  store: StoreApi<MessengerState>
  matter: Matter
  cache: () => LocalCache | null
}) {
  /** Records are never changed in place, so one that was written stays written. */
  let written = new WeakSet<object>()
  let writtenTo: LocalCache | null = null
  let timer: ReturnType<typeof setTimeout> | undefined
  let hurriedAt = -AFTER_CHANGE_MS

  async function persist() {
    const open = cache()
    if (!open) return
    if (open !== writtenTo) written = new WeakSet()
    writtenTo = open
    const isNew = (record: object) => !written.has(record)
    const { conversations, messages } = store.getState()
    const rows = conversations.filter(isNew)
    const windows: Record<string, readonly Message[]> = {}
    for (const [id, window] of Object.entries(messages)) {
      if (written.has(window)) continue
      const changed = window.filter(isNew)
      if (changed.length) windows[id] = changed
    }
    await open.persist(rows, windows)
    for (const record of [...rows, ...Object.values(windows).flat(), ...Object.values(messages)])
      written.add(record)
  }

  /** The chat at the top opens the next time, however soon after that somebody quits. */
  function hurry() {
    if (performance.now() - hurriedAt < AFTER_CHANGE_MS) return
    hurriedAt = performance.now()
    inBackground(persist())
  }

  const stopListening = store.subscribe((state, before) => {
    if (state.conversations === before.conversations && state.messages === before.messages) return
    const [top] = before.conversations
    if (top && top.id !== state.conversations[0]?.id && matter.current) hurry()
    timer ??= setTimeout(() => {
      timer = undefined
      if (matter.current) inBackground(persist())
    }, AFTER_CHANGE_MS)
  })

  return {
    /** At once, as before something leaves memory. */
    persist,
    stop() {
      stopListening()
      clearTimeout(timer)
    },
  }
}
