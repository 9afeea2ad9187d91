import { useScreenParams } from '../../page/navigation/index.ts'

/** The room that the screen's address names: a chat with agents. */
export const useRoomId = () => useScreenParams().roomId ?? ''
