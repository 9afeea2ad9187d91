import { useEffect, useRef } from 'react'

import { later } from '../../ui/later.tsx'
import { useChat, useSlice } from '../useChat.ts'
import { ChatHeader } from './ChatHeader.tsx'

/** Always drawn, so that its code is there when it is needed: words typed at once would go elsewhere. */
const BusyBar = later(async () => (await import('./BusyBar.tsx')).BusyBar)

/** What floats over the messages at the top: one bar at a time, all in the same place. */
export function ChatBar() {
  const { selection, search, draft } = useChat()
  const selecting = useSlice(selection, ({ ids }) => ids.size > 0)
  const searching = useSlice(search, ({ open }) => open)

  // Whoever is done there goes on writing.
  const isBusy = selecting || searching
  const wasBusy = useRef(false)
  useEffect(() => {
    if (wasBusy.current && !isBusy) draft.takeFocus()
    wasBusy.current = isBusy
  }, [isBusy, draft])

  return (
    <>
      {!isBusy && <ChatHeader />}
      <BusyBar />
    </>
  )
}
