import { useStore } from 'zustand'
import { useRouter } from '../../../page/navigation/index.ts'
import { AutomationStatusCard } from '../cards/index.ts'
import type { OpenAiRoom } from './openAiRoom.ts'

/** Below the chat's header: what the room does by itself. */
export function RoomStatus({ room }: { room: OpenAiRoom }) {
  const router = useRouter()
  const status = useStore(room.automation.store, (state) => state.status)
  const open = () => router.push('/rooms/[roomId]/automation', { roomId: room.place.roomId })
  return status && <AutomationStatusCard item={status} onPress={open} />
}
