import { useLayoutEffect, useRef, useState, type MouseEvent, type PointerEvent } from 'react'
import { createSeenOrder } from './seenOrder.ts'

const STILL_PX = 8

type Press = { id: string | undefined; x: number; y: number; isTaken?: true }

const rowOf = (target: EventTarget) => Number((target as Element).closest('li')?.ariaPosInSet ?? 0) - 1

/** Around a list of chats: a press opens the chat that was seen there, also when the rows move before it ends. */
export function useSteadyPresses(ids: readonly string[], onOpen: (id: string) => void) {
  const [order] = useState(createSeenOrder)
  const press = useRef<Press>(undefined)
  useLayoutEffect(() => order.shows(ids, performance.now()), [order, ids])

  return {
    onPointerDownCapture({ target, timeStamp, button, clientX: x, clientY: y }: PointerEvent) {
      press.current = button === 0 ? { id: order.chatAt(rowOf(target), timeStamp), x, y } : undefined
    },
    /** A row that was moved between the two halves of a press gets no click. */
    onPointerUpCapture({ target, clientX, clientY }: PointerEvent) {
      const { id, x, y } = press.current ?? { x: 0, y: 0 }
      const isStill = Math.hypot(clientX - x, clientY - y) < STILL_PX
      if (!id || !isStill || id === ids[rowOf(target)]) return
      press.current!.isTaken = true
      if (ids.includes(id)) onOpen(id)
    },
    onClickCapture(event: MouseEvent) {
      const isByKey = !event.detail
      if (press.current?.isTaken && !isByKey) event.stopPropagation()
    },
  }
}
