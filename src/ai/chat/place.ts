import type { AiRoomRunScope } from '../brain/runs.ts'
import type { AiRoomViewScope } from '../brain/view.ts'

/** One open AI room of one person. Whatever waited asks here whether it still matters. */
export type RoomPlace = {
  roomId: string
  userId: string
  locale: () => string
  scope: AiRoomRunScope
  view: AiRoomViewScope
  token: symbol
  /** The same account, and this room on the screen. */
  current: () => boolean
}
