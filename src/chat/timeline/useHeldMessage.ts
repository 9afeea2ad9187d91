import { useLayoutEffect, useRef, type RefObject } from 'react'

import { rowHolds, type TimelineRow } from './rows/rows.ts'
import { isAtNewest, toNewest } from './scroller.ts'

/** While its menu is open, a message stays where it is, whatever comes in below it. Then the list follows again. */
export function useHeldMessage({
  scroller,
  list,
  rows,
  id,
}: {
  scroller: RefObject<HTMLElement | null>
  list: RefObject<HTMLElement | null>
  rows: readonly TimelineRow[]
  id: string | undefined
}) {
  const held = useRef<{ id: string; top: number; followed: boolean }>(undefined)

  useLayoutEffect(() => {
    const element = scroller.current!
    if (id === undefined) {
      if (held.current?.followed) toNewest(element)
      held.current = undefined
      return
    }
    const row = list.current!.children[rows.findIndex((one) => rowHolds(one, id))]
    if (!row) return
    const { top } = row.getBoundingClientRect()
    if (held.current?.id === id) element.scrollBy(0, top - held.current.top)
    else held.current = { id, top, followed: isAtNewest(element) }
  }, [scroller, list, rows, id])
}
