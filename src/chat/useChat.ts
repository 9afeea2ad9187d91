import { createContext, useContext } from 'react'
import { useStore, type StoreApi } from 'zustand'

import type { ChatView } from './view.ts'

export const ChatContext = createContext<ChatView | null>(null)

/** The open chat: its state and its verbs. The same object for as long as the chat is open. */
export function useChat(): ChatView {
  const view = useContext(ChatContext)
  if (!view) throw new Error('useChat must be used inside an open chat')
  return view
}

/** One slice of a part of the open chat: `useSlice(useChat().draft, (state) => state.replyTo)`. */
export const useSlice = <State, Slice>(
  part: { store: StoreApi<State> },
  select: (state: State) => Slice,
): Slice => useStore(part.store, select)
