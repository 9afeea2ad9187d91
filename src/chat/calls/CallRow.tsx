/*
 * Draws a call among the messages of a chat. A press calls back with the same kind of media, or
 * toggles the row while rows are being selected; a long press begins the selection.
 */
import type { CallHistoryEntry } from '../../calls/history/entries.ts'
import { MissedCallCard } from '../../calls/history/MissedCallCard.tsx'
import { useChat, useSlice } from '../useChat.ts'

type Props = { call: CallHistoryEntry; rowId: string; selecting: boolean; selected: boolean }

export function CallRow({ call, rowId, selecting, selected }: Props) {
  const { calls, selection } = useChat()
  const disabled = useSlice(calls, ({ deleting }) => deleting)
  // The selection holds row ids; CallSelectionBar turns them into call ids with callIdOf.
  const choice = { id: rowId }
  return (
    <MissedCallCard
      call={call}
      disabled={disabled}
      selectionActive={selecting}
      selected={selected}
      onPress={() => (selecting ? selection.toggle(choice) : void calls.callBack(call.mediaKind))}
      onLongPress={() => selection.start(choice)}
    />
  )
}
