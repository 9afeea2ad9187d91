import { useEffect, useRef, useState } from 'react'

import { openChat, usePath, useRouter } from '../../page/navigation/index.ts'
import type { CallState } from '../types.ts'

/** The pictures let go of their cameras before the card does of them. */
const EMPTYING_MS = 180

/** Makes the call small and shows its chat. */
export function useWayToChat({ call, phase, conversation, minimized, minimizeCall }: CallState) {
  const router = useRouter()
  const path = usePath()
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** The call whose pictures are gone already. */
  const [left, setLeft] = useState<string>()
  const isLeaving = !!call && left === call.id
  if (minimized && left) setLeft(undefined)

  useEffect(() => () => clearTimeout(leaving.current), [call?.id])

  function open() {
    clearTimeout(leaving.current)
    minimizeCall()
    if (conversation && path !== `/chat/${conversation.id}`) openChat(router, conversation.id)
  }

  function toChat() {
    if (call?.mediaKind !== 'video' || phase === 'incoming' || isLeaving) return open()
    setLeft(call.id)
    clearTimeout(leaving.current)
    leaving.current = setTimeout(open, EMPTYING_MS)
  }

  return { isLeaving, toChat }
}
