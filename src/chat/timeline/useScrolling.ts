import { useEffect, useLayoutEffect, useRef, useState, type RefObject } from 'react'

import { useMessengerState } from '../../messaging/index.ts'
import { useChat } from '../useChat.ts'
import type { TimelineRow } from './rows/rows.ts'
import { distanceToOldest, isAtNewest, rowsInView, stopFollowing } from './scroller.ts'

const LOOK_MS = 100
/** In heights of the list. */
const EARLY_ABOVE = 1.5
const EARLY_BELOW = 0.5

/** Tells the open chat where its list stands, and what is in view. Gives what to do when the list is moved. */
export function useScrolling({
  scroller,
  list,
  rows,
}: {
  scroller: RefObject<HTMLElement | null>
  list: RefObject<HTMLElement | null>
  rows: readonly TimelineRow[]
}): () => void {
  const { conversationId, follow, viewport, films, paging } = useChat()
  const isShifted = useMessengerState(({ history }) => history[conversationId]?.hasLater ?? false)
  const latest = useRef({ rows, isShifted })
  const hasMoved = useRef(false)

  const [{ lookSoon, noteEnd }] = useState(() => {
    let planned: ReturnType<typeof setTimeout> | undefined

    function noteEnd() {
      const { isShifted } = latest.current
      if (isShifted) stopFollowing(scroller.current!)
      follow.moved(!isShifted && isAtNewest(scroller.current!))
    }

    function look() {
      planned = undefined
      const element = scroller.current
      if (!element?.clientHeight || !list.current) return
      const { rows } = latest.current
      const [first, end] = rowsInView(element, list.current.children)
      const atNewest = isAtNewest(element)
      viewport.inView(rows, first, end, atNewest)
      films.inView(
        rows.slice(first, end).map(({ message }) => message),
        element.scrollTop,
      )
      if (hasMoved.current && !atNewest) viewport.scrolledTo(rows[first])

      const height = element.clientHeight
      if (hasMoved.current && distanceToOldest(element) <= EARLY_ABOVE * height)
        void paging.nearOldest().then(again)
      if (latest.current.isShifted && element.scrollTop > -EARLY_BELOW * height)
        void paging.nearNewest().then(again)
    }
    const lookSoon = () => void (planned ??= setTimeout(look, LOOK_MS))
    /** At the very end of the list nothing can be moved any more, and nobody else would ask. */
    const again = (hasFailed: boolean) => hasFailed && lookSoon()
    return { lookSoon, noteEnd }
  })

  // The list is built anew when the window becomes narrow or wide. It goes on where it stood.
  useLayoutEffect(() => {
    const middle = viewport.middle()
    if (middle && !hasMoved.current && !follow.store.getState().atNewest) follow.standAt(middle)
  }, [follow, viewport])

  useEffect(() => {
    latest.current = { rows, isShifted }
    lookSoon()
  }, [rows, isShifted, lookSoon])
  useEffect(() => {
    if (isShifted || hasMoved.current) noteEnd()
  }, [isShifted, noteEnd])

  useEffect(() => {
    const resizing = new ResizeObserver(lookSoon)
    resizing.observe(scroller.current!)
    return () => resizing.disconnect()
  }, [lookSoon, scroller])

  return () => {
    hasMoved.current = true
    noteEnd()
    lookSoon()
  }
}
