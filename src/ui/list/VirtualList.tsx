import { useCallback, useLayoutEffect, useRef, useState, type KeyboardEvent, type ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { moveWithArrows } from '../index.ts'
import css from './VirtualList.module.css'

// Rows beyond the edge: enough for the arrow keys to find the next one, and for a quick scroll.
const SPARE = 3

type Props<Item> = {
  items: readonly Item[]
  keyOf: (item: Item) => string
  /** All rows are equally high, the line between two of them included. */
  rowHeight: number
  /** The row that the Tab key leads to; without it in view, the first one there. */
  currentKey?: string | undefined
  /** Draws a button; `tabIndex` is for it. */
  children: (item: Item, tabIndex: 0 | -1) => ReactNode
}

/**
 * A list that draws only the rows in view, so that its length costs nothing. For the Tab key it is one stop, and the
 * arrow keys lead from row to row: nobody has to walk past all chats to get to the message field.
 */
export function VirtualList<Item>({ items, keyOf, rowHeight, currentKey, children }: Props<Item>) {
  const scroller = useRef<HTMLDivElement>(null)
  const [view, setView] = useState({ first: 0, count: 0 })

  const look = useCallback(() => {
    const { scrollTop, clientHeight } = scroller.current!
    const first = Math.max(0, Math.floor(scrollTop / rowHeight) - SPARE)
    const count = Math.ceil(clientHeight / rowHeight) + 2 * SPARE
    setView((before) => (before.first === first && before.count === count ? before : { first, count }))
  }, [rowHeight])

  useLayoutEffect(() => {
    const element = scroller.current!
    look()
    const resizing = new ResizeObserver(look)
    resizing.observe(element)
    element.addEventListener('scroll', look, { passive: true })
    return () => {
      resizing.disconnect()
      element.removeEventListener('scroll', look)
    }
  }, [look])

  function move(event: KeyboardEvent<HTMLElement>) {
    flushSync(look) // keys may come faster than the news that the list has scrolled
    moveWithArrows(event)
  }

  // The list may have become shorter than the place that was looked at.
  const first = Math.max(0, Math.min(view.first, items.length - view.count))
  const drawn = items.slice(first, first + view.count)
  const current = drawn.findIndex((item) => keyOf(item) === currentKey)
  const stop = current < 0 ? Math.min(first, SPARE) : current

  return (
    <div ref={scroller} className={css.scroller}>
      <ul className={css.list} style={{ height: items.length * rowHeight }} onKeyDown={move}>
        {drawn.map((item, index) => (
          <li
            key={keyOf(item)}
            aria-setsize={items.length}
            aria-posinset={first + index + 1}
            style={{ top: (first + index) * rowHeight, height: rowHeight }}
          >
            {children(item, index === stop ? 0 : -1)}
          </li>
        ))}
      </ul>
    </div>
  )
}
