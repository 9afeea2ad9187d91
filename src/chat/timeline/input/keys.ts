// The list by keyboard: one stop for the Tab key, arrows from message to message. What lies in a message can be
// reached from there alone, or the way past a hundred links would be long.
import type { FocusEvent, KeyboardEvent } from 'react'

const ROW = '[data-message]'

/** Home too: the browser's own smooth way up ends wherever rows get their true height. */
const ways: Record<string, (row: Element) => Element | null | undefined> = {
  ArrowUp: (row) => row.previousElementSibling,
  ArrowDown: (row) => row.nextElementSibling,
  Home: (row) => row.parentElement?.firstElementChild,
  End: (row) => row.parentElement?.lastElementChild,
}

export function createRowKeys() {
  let entered: Element | undefined

  function setReachable(row: Element | undefined, reachable: boolean) {
    for (const control of row?.querySelectorAll<HTMLElement>('a, button, [role=slider]') ?? [])
      control.tabIndex = reachable ? 0 : -1
  }

  return {
    onFocus({ target }: FocusEvent) {
      const row = target.closest(ROW) ?? undefined
      if (row === entered) return
      setReachable(entered, false)
      setReachable(row, true)
      entered = row
    },

    onKeyDown(event: KeyboardEvent) {
      const row = event.target instanceof Element && event.target.matches(ROW) ? event.target : undefined
      const next = row && ways[event.key]?.(row)
      if (!(next instanceof HTMLElement)) return
      event.preventDefault()
      next.focus({ preventScroll: true })
      next.scrollIntoView({ block: 'nearest' })
    },
  }
}
