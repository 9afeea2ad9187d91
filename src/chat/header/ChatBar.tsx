import { useEffect, useRef } from 'react'

import { later } from '../../ui/later.tsx'
import { useChat, useSlice } from '../useChat.ts'
import { isCallRow } from '../timeline/rows/calls.ts'
import { ChatHeader } from './ChatHeader.tsx'

const ChatSearchBar = later(async () => (await import('./ChatSearchBar.tsx')).ChatSearchBar)
const MessageSelectionBar = later(async () => (await import('./MessageSelectionBar.tsx')).MessageSelectionBar)
const CallSelectionBar = later(async () => (await import('../calls/CallSelectionBar.tsx')).CallSelectionBar)

/** What floats over the messages at the top: one bar at a time, all in the same place. */
export function ChatBar() {
  const { selection, search, draft } = useChat()
  const selecting = useSlice(selection, ({ ids }) => ids.size > 0)
  const choosesCalls = useSlice(selection, ({ ids }) => [...ids].some(isCallRow))
  const searching = useSlice(search, ({ open }) => open)

  // Whoever is done there goes on writing.
  const isBusy = selecting || searching
  const wasBusy = useRef(false)
  useEffect(() => {
    if (wasBusy.current && !isBusy) draft.takeFocus()
    wasBusy.current = isBusy
  }, [isBusy, draft])

  if (selecting) return choosesCalls ? <CallSelectionBar /> : <MessageSelectionBar />
  return searching ? <ChatSearchBar /> : <ChatHeader />
}
