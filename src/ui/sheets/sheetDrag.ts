/*
 * Turns pointer events into a vertical drag by writing the CSS `translate` of the sheet. A press
 * is only a candidate until it has moved more than 8 px down; then the sheet follows the pointer,
 * and on release it slides out and calls `onClose`, or glides back. `drag` holds the gesture,
 * `motion` the latest animation, and `closing` bars new gestures after a slide out until `reset`.
 */
import { shouldDismissSheet } from './dismissRule.ts'

const START_PX = 8
const SIDEWAYS_PX = 24
const BACK_MS = 160
const OUT_MS = 150
const EASING = 'cubic-bezier(0.33, 1, 0.68, 1)'

type Options = {
  sheet: HTMLElement
  /** Where a drag may begin; the rest of the sheet scrolls and types. */
  region: HTMLElement
  mayClose: () => boolean
  onClose: () => void
}

type Drag = {
  pointer: number
  x: number
  y: number
  active: boolean
  /** Downward, in px per second. */
  speed: number
  last: { y: number; at: number }
}

export type SheetDrag = ReturnType<typeof createSheetDrag>

export function createSheetDrag({ sheet, region, mayClose, onClose }: Options) {
  const listening = new AbortController()
  let drag: Drag | undefined
  let motion: Animation | undefined
  let closing = false

  // The computed style gives the position on screen even in mid-animation. `0px 40px` yields 40;
  // `none` has no second part and yields 0.
  const offset = () => Number.parseFloat(getComputedStyle(sheet).translate.split(' ')[1] ?? '0') || 0
  const place = (y: number) => {
    sheet.style.translate = y ? `0 ${y}px` : ''
  }

  function halt() {
    // Read before `cancel`, which drops the animated value; otherwise the sheet would jump to the
    // end of the glide when caught.
    const y = offset()
    motion?.cancel()
    motion = undefined
    place(y)
  }

  function glide(to: number, duration: number) {
    const from = offset()
    motion?.cancel()
    // The end position goes into the style beneath the animation, so the sheet stays there once
    // the animation no longer applies.
    place(to)
    const still = matchMedia('(prefers-reduced-motion: reduce)').matches
    motion = sheet.animate(
      { translate: [`0 ${from}px`, `0 ${to}px`] },
      { duration: still ? 0 : duration, easing: EASING },
    )
    return motion.finished
  }

  // Cancelling an animation rejects its `finished` promise, as happens when a new drag catches the
  // sheet; hence the empty catch.
  const rest = () => void glide(0, BACK_MS).catch(() => {})

  async function slideOut(travel: number) {
    closing = true
    // Ends below the point of release: a sheet 300 px high that was dragged 350 px goes on to 351,
    // not back up to 300.
    await glide(Math.max(travel + 1, sheet.offsetHeight), OUT_MS)
    if (mayClose()) {
      onClose()
    } else {
      closing = false // it became busy on the way out
      rest()
    }
  }

  function down(event: PointerEvent) {
    if (event.button !== 0 || closing || drag || !mayClose()) return
    drag = {
      pointer: event.pointerId,
      x: event.clientX,
      y: event.clientY,
      active: false,
      speed: 0,
      last: { y: event.clientY, at: event.timeStamp },
    }
  }

  function move(event: PointerEvent) {
    if (!drag || drag.pointer !== event.pointerId) return
    const dx = event.clientX - drag.x
    const dy = event.clientY - drag.y
    if (!drag.active) {
      if (Math.abs(dx) > SIDEWAYS_PX) drag = undefined
      else if (dy > START_PX) {
        drag.active = true
        region.setPointerCapture(event.pointerId)
        halt()
      }
      if (!drag?.active) return
    }
    const passed = event.timeStamp - drag.last.at
    // Events with equal timestamps would divide by zero, so the former speed stands. 12 px in 10
    // ms make 1200 px per second.
    if (passed > 0) drag.speed = ((event.clientY - drag.last.y) / passed) * 1000
    drag.last = { y: event.clientY, at: event.timeStamp }
    place(Math.max(0, dy))
  }

  function end(event: PointerEvent) {
    if (!drag || drag.pointer !== event.pointerId) return
    const { active, x, y, speed, last } = drag
    drag = undefined
    if (!active) return
    const dy = event.clientY - y
    // Held still before letting go: no longer a flick.
    const velocity = event.timeStamp - last.at > 80 ? 0 : speed
    if (event.type === 'pointerup' && shouldDismissSheet(dy, event.clientX - x, velocity))
      void slideOut(dy).catch(() => {})
    else rest()
  }

  const { signal } = listening
  region.addEventListener('pointerdown', down, { signal })
  // A quick pointer leaves the region before the drag has begun.
  window.addEventListener('pointermove', move, { signal })
  window.addEventListener('pointerup', end, { signal })
  window.addEventListener('pointercancel', end, { signal })

  function reset() {
    closing = false
    motion?.cancel()
    place(0)
  }

  return {
    /** Back at rest at once. */
    reset,
    stop() {
      listening.abort()
      reset()
    },
  }
}
