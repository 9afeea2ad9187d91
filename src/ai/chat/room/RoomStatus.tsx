import { useStore } from 'zustand'
import { useChat, useSlice } from '../../../chat/useChat.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { AutomationStatusCard } from '../cards/index.ts'
import type { OpenAiRoom } from './openAiRoom.ts'
import css from './RoomStatus.module.css'

/** Below the chat's header, as long as that isn't busy with something else: what the room does by itself. */
export function RoomStatus({ room }: { room: OpenAiRoom }) {
  const router = useRouter()
  const { search, selection } = useChat()
  const isChoosing = useSlice(selection, ({ ids }) => ids.size > 0)
  const isSearching = useSlice(search, (state) => state.open)
  const status = useStore(room.automation.store, (state) => state.status)
  if (!status || isChoosing || isSearching) return null

  const open = () => router.push('/rooms/[roomId]/automation', { roomId: room.place.roomId })
  return (
    <div className={css.status} data-status>
      <AutomationStatusCard item={status} onPress={open} />
    </div>
  )
}
