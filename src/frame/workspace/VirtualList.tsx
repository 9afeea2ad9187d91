import { useLayoutEffect, useRef, useState, type ReactNode } from 'react'
import css from './VirtualList.module.css'

// Rows beyond the edge: enough for the Tab key to find the next one, and for a quick scroll.
const SPARE = 3

type Props<Item> = {
  items: readonly Item[]
  keyOf: (item: Item) => string
  /** All rows are equally high, the line between two of them included. */
  rowHeight: number
  children: (item: Item) => ReactNode
}

/** A list that draws only the rows in view, so that its length costs nothing. */
export function VirtualList<Item>({ items, keyOf, rowHeight, children }: Props<Item>) {
  const scroller = useRef<HTMLDivElement>(null)
  const [view, setView] = useState({ first: 0, count: 0 })

  useLayoutEffect(() => {
    const element = scroller.current!
    function look() {
      const first = Math.max(0, Math.floor(element.scrollTop / rowHeight) - SPARE)
      const count = Math.ceil(element.clientHeight / rowHeight) + 2 * SPARE
      setView((before) => (before.first === first && before.count === count ? before : { first, count }))
    }
    look()
    const resizing = new ResizeObserver(look)
    resizing.observe(element)
    element.addEventListener('scroll', look, { passive: true })
    return () => {
      resizing.disconnect()
      element.removeEventListener('scroll', look)
    }
  }, [rowHeight])

  // The list may have become shorter than the place that was looked at.
  const first = Math.max(0, Math.min(view.first, items.length - view.count))

  return (
    <div ref={scroller} className={css.scroller}>
      <ul className={css.list} style={{ height: items.length * rowHeight }}>
        {items.slice(first, first + view.count).map((item, index) => (
          <li
            key={keyOf(item)}
            aria-setsize={items.length}
            aria-posinset={first + index + 1}
            style={{ top: (first + index) * rowHeight, height: rowHeight }}
          >
            {children(item)}
          </li>
        ))}
      </ul>
    </div>
  )
}
