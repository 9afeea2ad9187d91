/*
 * Draws a horizontal scrollbar for an element that it never touches itself. The owner passes the
 * metrics in, and each wish to move goes out through onScroll as a clamped offset; the thumb
 * follows only when new metrics come back. A press starts a drag that is kept in a ref, and later
 * moves are reckoned from it.
 */
import { useRef, type KeyboardEvent, type PointerEvent } from 'react'
import css from './DesktopWorkspaceScrollbar.module.css'
import { clampOffset, scrollbarThumb, type ScrollMetrics } from './scrollbarMetrics.ts'

const STEP_PX = 40

type Props = ScrollMetrics & {
  /** Id of the element that it scrolls. */
  controls: string
  onScroll: (offset: number) => void
}

type Drag = { x: number; offset: number; travel: number }

export function DesktopWorkspaceScrollbar({ controls, onScroll, ...metrics }: Props) {
  // Stands before the early return, since hooks must run in every render.
  const drag = useRef<Drag>(undefined)
  const thumb = scrollbarThumb(metrics)
  if (!thumb) return null

  const { max, current, fraction, start } = thumb
  const scrollTo = (offset: number) => onScroll(clampOffset(offset, max))

  function grab(event: PointerEvent<HTMLDivElement>) {
    if (event.button !== 0) return
    const bar = event.currentTarget
    const { left, width } = bar.getBoundingClientRect()
    const travel = width * (1 - fraction)
    // A press on the thumb must not shift it, so the drag starts from the current offset. A press
    // beside it centres the thumb on the pointer: on a bar of 300 px with fraction 0.5 and max
    // 300, a press 200 px in gives (200 - 75) / 150 * 300 = 250.
    const onThumb = event.target !== bar
    const offset = onThumb
      ? current
      : clampOffset(((event.clientX - left - (width * fraction) / 2) / travel) * max, max)
    drag.current = { x: event.clientX, offset, travel }
    // Moves go on arriving here after the pointer has left the bar.
    bar.setPointerCapture(event.pointerId)
    bar.focus()
    event.preventDefault()
    scrollTo(offset)
  }

  function pull(event: PointerEvent<HTMLDivElement>) {
    const from = drag.current
    // Reckoned from the start of the drag, so a pointer that overshoots an end and returns meets
    // the thumb where it held it. Travel is 0 when the thumb fills the bar, and dividing by it
    // would give no usable offset.
    if (from && from.travel > 0) scrollTo(from.offset + ((event.clientX - from.x) / from.travel) * max)
  }

  function press(event: KeyboardEvent<HTMLDivElement>) {
    // Targets may lie outside the range, as scrollTo clamps them.
    const targets: Record<string, number> = {
      Home: 0,
      End: max,
      ArrowLeft: current - STEP_PX,
      ArrowRight: current + STEP_PX,
      PageUp: current - metrics.viewportWidth,
      PageDown: current + metrics.viewportWidth,
    }
    const target = targets[event.key]
    // Compared with undefined because Home's target is 0.
    if (target === undefined) return
    event.preventDefault()
    scrollTo(target)
  }

  const letGo = () => {
    drag.current = undefined
  }

  return (
    <div
      role="scrollbar"
      aria-label="Прокрутка разделов"
      aria-controls={controls}
      aria-orientation="horizontal"
      aria-valuemin={0}
      aria-valuemax={Math.round(max)}
      aria-valuenow={Math.round(current)}
      tabIndex={0}
      className={css.bar}
      onPointerDown={grab}
      onPointerMove={pull}
      onPointerUp={letGo}
      onPointerCancel={letGo}
      onLostPointerCapture={letGo}
      onKeyDown={press}
    >
      <span className={css.thumb} style={{ width: `${fraction * 100}%`, left: `${start * 100}%` }} />
    </div>
  )
}
