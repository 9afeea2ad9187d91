import { useEffect } from 'react'
import { useConversation, useMessengerState } from '../../messaging/index.ts'
import { useRouter, useScreenParams } from '../../page/navigation/index.ts'

/** The room that the screen's address names. Whoever isn't in it, or not any more, is taken to the chats. */
export function useRoomId({ stays = false } = {}): string {
  const router = useRouter()
  const { roomId = '' } = useScreenParams()
  const isThere = !!useConversation(roomId)
  const loading = useMessengerState((state) => state.loading)
  const isGone = !isThere && !loading && !stays

  useEffect(() => {
    if (isGone) router.startOver('/chats')
  }, [isGone, router])
  return roomId
}
