// Tells a press on a message from a double press, and holds the message whose menu is open.
import { createStore } from 'zustand/vanilla'

import type { Message } from '../../messaging/index.ts'
import type { Layers } from '../layers.ts'

const DOUBLE_MS = 300

/** A new one each time a menu opens: an action belongs to the very menu it was chosen from. */
export type MessageActionSelection = { readonly message: Message; readonly number: number }

export type MessageActionController = ReturnType<typeof createMessageActions>

export function createMessageActions({ layers, now }: { layers: Layers; now: () => number }) {
  const store = createStore<{ selection: MessageActionSelection | null }>(() => ({ selection: null }))
  let opened = 0
  let pending: { id: string; at: number; timer: ReturnType<typeof setTimeout> } | null = null

  const isOpen = () => store.getState().selection !== null

  function cancelTap() {
    clearTimeout(pending?.timer)
    pending = null
  }

  function set(message: Message | null) {
    cancelTap()
    if (message?.status === 'sending') return
    if (message) layers.makeWayFor('menu')
    if (message || isOpen()) store.setState({ selection: message && { message, number: ++opened } })
  }

  const clear = () => set(null)
  layers.add('menu', { isOpen, close: clear })

  return {
    store,
    isOpen,
    set,
    clear,
    cancelTap,

    /** True for the second of two quick presses. A single one opens the menu, or does what `onSingle` says. */
    tap(message: Message, onSingle: (message: Message) => void = set): boolean {
      if (message.status === 'sending') return false
      const before = pending
      cancelTap()
      if (before?.id === message.id && now() - before.at <= DOUBLE_MS) return true
      const timer = setTimeout(() => {
        pending = null
        onSingle(message)
      }, DOUBLE_MS)
      pending = { id: message.id, at: now(), timer }
      return false
    },

    /** Closes a menu and gives its message; null when another has taken its place meanwhile. */
    take(selection: MessageActionSelection): Message | null {
      if (store.getState().selection !== selection) return null
      clear()
      return selection.message
    },
  }
}
