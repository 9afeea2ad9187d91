// The small panel follows the pointer and then rests at the nearer side. Nothing is drawn anew meanwhile.
const START_PX = 4
/** How far it stays from the window's sides. */
const SIDE_PX = 12
/** What the panel needs at the foot of the window. */
const FOOT_PX = 86

const DAMPING = 20
const STIFFNESS = 240
const SPRING_MS = 700

/** The way of a spring with a weight of one, as the browser can follow it by itself. */
function spring(): string {
  const decay = DAMPING / 2
  const turns = Math.sqrt(STIFFNESS - decay ** 2)
  const steps = Array.from({ length: 41 }, (_, step) => {
    const time = ((step / 40) * SPRING_MS) / 1000
    const left = Math.exp(-decay * time) * (Math.cos(turns * time) + (decay / turns) * Math.sin(turns * time))
    return step === 40 ? 1 : 1 - left
  })
  return `linear(${steps.map((value) => value.toFixed(4)).join(', ')})`
}

export type Spot = { x: number; y: number }
const between = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)

/** Distances from the panel's home in the upper right corner, where it stays inside the window. */
export function panelBounds(
  window: { width: number; height: number },
  panel: { width: number; top: number },
) {
  const home = Math.max(SIDE_PX, window.width - panel.width - SIDE_PX)
  const leftmost = SIDE_PX - home
  const lowest = Math.max(0, window.height - FOOT_PX - panel.top)
  return {
    within: ({ x, y }: Spot): Spot => ({ x: between(x, leftmost, 0), y: between(y, 0, lowest) }),
    /** At the nearer side; from the very middle, at the right one. */
    rest: ({ x, y }: Spot): Spot => ({
      x: home + x + panel.width / 2 < window.width / 2 ? leftmost : 0,
      y: between(y, 0, lowest),
    }),
  }
}

/** `region` is what the panel is dragged by. The answer ends it. */
export function createPanelDrag({ panel, region }: { panel: HTMLElement; region: HTMLElement }): () => void {
  const listening = new AbortController()
  let spot: Spot = { x: 0, y: 0 }
  let drag: { pointer: number; x: number; y: number; from: Spot; active: boolean } | undefined
  let motion: Animation | undefined
  let wasDragged = false

  const bounds = () =>
    panelBounds(
      { width: innerWidth, height: innerHeight },
      { width: panel.offsetWidth, top: panel.offsetTop },
    )
  const text = ({ x, y }: Spot) => `${x}px ${y}px`
  function place(next: Spot) {
    spot = next
    panel.style.translate = text(next)
  }

  /** Where it is seen, also on its way. */
  function halt() {
    const [x = 0, y = 0] = getComputedStyle(panel)
      .translate.split(' ')
      .map((part) => Number.parseFloat(part) || 0)
    motion?.cancel()
    place({ x, y })
  }

  function springTo(next: Spot) {
    halt()
    const from = spot
    place(next)
    if (matchMedia('(prefers-reduced-motion: reduce)').matches) return
    motion = panel.animate({ translate: [text(from), text(next)] }, { duration: SPRING_MS, easing: spring() })
  }

  function down({ button, pointerId, clientX: x, clientY: y }: PointerEvent) {
    wasDragged = false
    if (button === 0) drag = { pointer: pointerId, x, y, from: spot, active: false }
  }

  function move({ pointerId, clientX, clientY }: PointerEvent) {
    if (drag?.pointer !== pointerId) return
    const [dx, dy] = [clientX - drag.x, clientY - drag.y]
    if (!drag.active) {
      if (Math.hypot(dx, dy) < START_PX) return
      region.setPointerCapture(pointerId)
      halt()
      Object.assign(drag, { active: true, from: spot })
      wasDragged = true
    }
    place(bounds().within({ x: drag.from.x + dx, y: drag.from.y + dy }))
  }

  function end({ pointerId }: PointerEvent) {
    if (drag?.pointer !== pointerId) return
    if (drag.active) springTo(bounds().rest(spot))
    drag = undefined
  }

  const { signal } = listening
  region.addEventListener('pointerdown', down, { signal })
  // A quick pointer leaves the region before the drag has begun.
  window.addEventListener('pointermove', move, { signal })
  window.addEventListener('pointerup', end, { signal })
  window.addEventListener('pointercancel', end, { signal })
  window.addEventListener('resize', () => springTo(bounds().within(spot)), { signal })
  // Whoever moves the panel doesn't press it.
  region.addEventListener(
    'click',
    (event) => {
      if (wasDragged && event.detail > 0) event.stopPropagation()
      wasDragged = false
    },
    { signal, capture: true },
  )

  return () => {
    listening.abort()
    motion?.cancel()
  }
}
