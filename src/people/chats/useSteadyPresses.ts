import { useLayoutEffect, useRef, useState, type MouseEvent, type PointerEvent } from 'react'
import { createSeenOrder } from './seenOrder.ts'

const STILL_PX = 8

type Press = { id: string | undefined; x: number; y: number }

const rowOf = (target: EventTarget) => Number((target as Element).closest('li')?.ariaPosInSet ?? 0) - 1

/** Around a list of chats: a press opens the chat that was seen there, also when the rows move before it ends. */
export function useSteadyPresses(ids: readonly string[], onOpen: (id: string) => void) {
  const [order] = useState(createSeenOrder)
  const press = useRef<Press>(undefined)
  useLayoutEffect(() => order.shows(ids, performance.now()), [order, ids])

  return {
    onPointerDownCapture({ target, timeStamp, clientX: x, clientY: y }: PointerEvent) {
      press.current = { id: order.chatAt(rowOf(target), timeStamp), x, y }
    },
    onClickCapture(event: MouseEvent) {
      const { id, x, y } = press.current ?? { x: 0, y: 0 }
      const isByKey = !event.detail
      if (isByKey || !id || id === ids[rowOf(event.target)]) return
      event.stopPropagation()
      const isStill = Math.hypot(event.clientX - x, event.clientY - y) < STILL_PX
      if (isStill && ids.includes(id)) onOpen(id)
    },
  }
}
