import { AgentModelScreen } from '../../agents/model/AgentModelScreen.tsx'
import { useRoomId } from '../useRoomId.ts'

/** Which model works for a room's Brain. */
export function RoomModelScreen() {
  useRoomId() // whoever isn't in the room has nothing to set there
  return <AgentModelScreen />
}
