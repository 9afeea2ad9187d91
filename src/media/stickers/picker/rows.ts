// Rows of known heights: the list jumps to any pack at once and draws only what is seen.
import type { CatalogueSticker } from '../catalogue/index.ts'

const TITLE_HEIGHT = 32
const CELL = 76
const SIDES = 16

export type Section = { id: string; title: string; stickers: readonly CatalogueSticker[] }

export type PickerRow = {
  key: string
  sectionId: string
  /** Empty in a row of stickers. */
  title: string
  offset: number
  height: number
  stickers: readonly CatalogueSticker[]
}

/** How many square cells fit beside each other, and how large they are. */
export function gridOf(width: number): { columns: number; cell: number } {
  const room = width - SIDES
  const columns = Math.min(8, Math.max(3, Math.floor(room / CELL)))
  return { columns, cell: Math.floor(room / columns) }
}

export function pickerRows(
  sections: readonly Section[],
  { columns, cell }: { columns: number; cell: number },
): PickerRow[] {
  const rows: PickerRow[] = []
  let offset = 0
  const add = (row: Omit<PickerRow, 'offset'>) => {
    rows.push({ ...row, offset })
    offset += row.height
  }
  for (const { id: sectionId, title, stickers } of sections) {
    add({ key: `${sectionId}:title`, sectionId, title, height: TITLE_HEIGHT, stickers: [] })
    for (let at = 0; at < stickers.length; at += columns) {
      const run = stickers.slice(at, at + columns)
      add({ key: `${sectionId}:${at}`, sectionId, title: '', height: cell, stickers: run })
    }
  }
  return rows
}

/** A row counts as seen when this much of it is. */
const SEEN = 0.15

/** The rows to draw, with a view's height of spare ones on both sides, and those that are really seen. */
export function inView(rows: readonly PickerRow[], { top, height }: { top: number; height: number }) {
  const within = (spare: number, share: number) =>
    rows.filter(
      (row) =>
        row.offset + row.height * (1 - share) > top - spare &&
        row.offset + row.height * share < top + height + spare,
    )
  return { drawn: within(height, 0), seen: within(0, SEEN) }
}
