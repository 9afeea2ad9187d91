/** The `ref` of a row that is wider than its place: many a mouse turns its wheel up and down only. */
export function sidewaysWheel(row: HTMLElement | null) {
  if (!row) return undefined
  const turn = (event: WheelEvent) => {
    if (event.deltaX || event.shiftKey || event.ctrlKey) return
    const before = row.scrollLeft
    row.scrollLeft += event.deltaY
    if (row.scrollLeft === before) return
    event.preventDefault()
    event.stopPropagation() // what lies below stays where it is
  }
  row.addEventListener('wheel', turn, { passive: false })
  return () => row.removeEventListener('wheel', turn)
}
