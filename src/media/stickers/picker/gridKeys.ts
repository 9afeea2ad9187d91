/*
 * Moves focus through a grid on arrow keys. Rows and cells are read from the DOM at each press,
 * and the result tells whether the key was handled, even at an edge where focus stays.
 */
import type { KeyboardEvent } from 'react'

const steps: Record<string, readonly [rows: number, cells: number] | undefined> = {
  ArrowUp: [-1, 0],
  ArrowLeft: [0, -1],
  ArrowDown: [1, 0],
  ArrowRight: [0, 1],
}

/** The arrow keys lead from cell to cell. */
export function moveInGrid(event: KeyboardEvent<HTMLElement>): boolean {
  const step = steps[event.key]
  if (!step) return false
  const rows = [...event.currentTarget.querySelectorAll('[data-row]')].map((row) => [...row.children])
  const at = rows.findIndex((row) => row.includes(event.target as Element))
  if (at < 0) return false
  event.preventDefault()
  const [down, right] = step
  const cells = rows.flat()
  const row = rows[at + down]
  // Sideways steps run on into the neighbouring row; vertical ones keep the column, or take a
  // shorter row's last cell.
  const next = right
    ? cells[cells.indexOf(event.target as Element) + right]
    : row?.[Math.min(rows[at].indexOf(event.target as Element), row.length - 1)]
  if (next instanceof HTMLElement) next.focus()
  return true
}
