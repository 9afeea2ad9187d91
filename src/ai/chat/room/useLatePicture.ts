import { useMessengerState } from '../../../messaging/index.ts'
import type { ImageDeliveryStatus } from '../../brain/tasks/cards.ts'
import { useLate } from './useLate.ts'

/** A picture stands in the chat while it is still being sent, and says so itself. */
export function useLatePicture(roomId: string, status?: ImageDeliveryStatus) {
  const isOnItsWay = status === 'delivering'
  const isLate = useLate(isOnItsWay)
  const isThere = useMessengerState(
    ({ messages }) =>
      isOnItsWay &&
      messages[roomId]?.some((one) => one.agent && one.kind === 'image' && one.status === 'sending'),
  )
  return isOnItsWay && (isThere || !isLate) ? undefined : status
}
