// Moves the list and looks at what stands in it. The list's origin is its lower edge: 0 is the newest message, older
// ones lie at negative offsets. The browser keeps what is looked at in place when rows are added at either end.

/** Nearer than this to the end counts as being there. */
const AT_END_PX = 2
const RUN_UP_PX = 300
/** A card that arrives below the messages pushes them; another line in the field doesn't. */
const PUSH_PX = 40

export const isAtNewest = (scroller: Element) => scroller.scrollTop >= -AT_END_PX
export const distanceToOldest = ({ scrollHeight, clientHeight, scrollTop }: Element) =>
  scrollHeight - clientHeight + scrollTop

/** At the very end the list follows new rows. Where more are still to be loaded, it must not. */
export function stopFollowing(scroller: Element) {
  if (scroller.scrollTop > -1) scroller.scrollTop = -1
}

export function toNewest(scroller: Element) {
  scroller.scrollTop = 0
}

const twoFrames = () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))

/**
 * Rows far away have no true height yet, and a smooth way there would miss. So the list jumps there at once, and
 * glides only over the last stretch.
 */
export async function glideTo(scroller: Element, row: Element) {
  const start = scroller.scrollTop
  row.scrollIntoView({ block: 'center' })
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return
  const way = start - scroller.scrollTop
  await twoFrames()
  scroller.scrollTop += Math.sign(way) * Math.min(RUN_UP_PX, Math.abs(way))
  await twoFrames()
  if (row.isConnected) row.scrollIntoView({ block: 'center', behavior: 'smooth' })
}

/** At once, and again when the rows around it have got their true height. */
export async function standAt(row: Element) {
  row.scrollIntoView({ block: 'center' })
  await twoFrames()
  row.scrollIntoView({ block: 'center' })
}

/** The first row in view, and the first below it. Rows stand in order, so few need a look. */
export function rowsInView(scroller: Element, rows: HTMLCollection): [first: number, end: number] {
  const { top, bottom } = scroller.getBoundingClientRect()
  return [firstWhere(rows, (row) => row.bottom > top), firstWhere(rows, (row) => row.top >= bottom)]
}

function firstWhere(rows: HTMLCollection, holds: (place: DOMRect) => boolean): number {
  let [low, high] = [0, rows.length]
  while (low < high) {
    const middle = (low + high) >> 1
    if (holds(rows[middle].getBoundingClientRect())) high = middle
    else low = middle + 1
  }
  return low
}

/** Makes the end of the list as high as what lies over it, for as long as both are there. */
export function keepClear(end: HTMLElement, cover: HTMLElement): () => void {
  let isFirst = true
  const resizing = new ResizeObserver(() => {
    const { offsetHeight } = cover
    const rise = offsetHeight - end.offsetHeight
    if (rise) {
      const isPushed = !isFirst && rise >= PUSH_PX && isAtNewest(end.parentElement!)
      end.style.height = `${offsetHeight}px`
      if (isPushed) glideUp(end.nextElementSibling!, rise)
    }
    isFirst = false
  })
  resizing.observe(cover)
  return () => resizing.disconnect()
}

/** Whoever reads the newest messages sees where they go. */
function glideUp(list: Element, way: number) {
  if (matchMedia('(prefers-reduced-motion: reduce)').matches) return
  const from = { transform: `translateY(${way}px)` }
  list.animate([from, { transform: 'none' }], { duration: 140, easing: 'cubic-bezier(0.33, 1, 0.68, 1)' })
}

/** Bars and buttons lie over the list, and one may appear under a resting pointer: the wheel still moves the list. */
export function passWheelOn(
  scroller: Element,
  { target, currentTarget, deltaY }: Pick<WheelEvent, 'target' | 'currentTarget' | 'deltaY'>,
) {
  if (scroller.contains(target as Element)) return
  for (let over = target as Element | null; over && over !== currentTarget; over = over.parentElement)
    if (scrolls(over)) return
  scroller.scrollBy(0, deltaY)
}

/** A long text, or a panel of emoji. */
const scrolls = (element: Element) =>
  element.scrollHeight > element.clientHeight && /auto|scroll/.test(getComputedStyle(element).overflowY)
