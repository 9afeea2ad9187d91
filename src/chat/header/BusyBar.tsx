/*
 * Chooses between the bars for selected calls, selected messages and search. Selection is asked
 * first, so it wins if search is open too; with neither, the result is false and React draws
 * nothing.
 */
import { CallSelectionBar } from '../calls/CallSelectionBar.tsx'
import { isCallRow } from '../timeline/rows/calls.ts'
import { useChat, useSlice } from '../useChat.ts'
import { ChatSearchBar } from './ChatSearchBar.tsx'
import { MessageSelectionBar } from './MessageSelectionBar.tsx'

/** Takes the header's place while somebody searches, or chooses messages. */
export function BusyBar() {
  const { selection, search } = useChat()
  const selecting = useSlice(selection, ({ ids }) => ids.size > 0)
  // One call row among the chosen ids is enough.
  const choosesCalls = useSlice(selection, ({ ids }) => [...ids].some(isCallRow))
  const searching = useSlice(search, ({ open }) => open)
  if (selecting) return choosesCalls ? <CallSelectionBar /> : <MessageSelectionBar />
  return searching && <ChatSearchBar />
}
