// A photo under somebody's hands: the wheel zooms where the pointer is, dragging moves it, two fingers do both. One
// press closes it, two bring it near or away again.
import {
  clampImageTransform,
  initialImageTransform,
  zoomImageAt,
  type ImageTransform,
  type ImageViewport,
} from './zoom.ts'

/**
 * The scale a double click goes to from 1; from anything larger it goes back to 1.
 */
const NEAR = 2.5
const KEY_ZOOM = 1.25
const KEY_PX = 60
/** A second press within this time means something else than the first. */
const DOUBLE_MS = 300
/**
 * How far the middle of the fingers may stray from where they took hold: at 6 px it is still a
 * press, beyond that a drag.
 */
const STILL_PX = 6
const SWIPE_PX = 70
const ASTRAY_PX = 90

/**
 * Pixels per wheel unit, indexed by deltaMode: pixels, then lines. Pages have no entry and fall
 * back to the canvas height.
 */
const WHEEL_UNITS = [1, 16]
/**
 * Caps a single wheel event at a factor of e^0.9, about 2.46, or with Ctrl e^1.5, about 4.48.
 */
const WHEEL_MOST = 150

type Point = { x: number; y: number }

/**
 * Attaches all gestures to the canvas and returns the function that takes them off again. The
 * photo's position lives in this closure and is written straight to its style.
 */
export function giveIntoHands({
  canvas,
  photo,
  close,
  step,
}: {
  canvas: HTMLElement
  photo: HTMLImageElement
  close: () => void
  /** To the photo before or after, for whoever swipes. */
  step: (by: -1 | 1) => void
}): () => void {
  const listening = new AbortController()
  const { signal } = listening
  const pointers = new Map<number, Point>()
  let transform = initialImageTransform
  // Where the photo and the fingers were when this hold began. Moves are reckoned from here, not
  // from the move before, so rounding and clamping don't add up.
  let grip: { from: ImageTransform; at: Point; spread: number } | undefined
  /** The press under way may still turn out to be a mere press. */
  let isPress = false
  let closing: ReturnType<typeof setTimeout> | undefined

  const viewport = (): ImageViewport => ({
    width: canvas.clientWidth,
    height: canvas.clientHeight,
    imageWidth: photo.naturalWidth,
    imageHeight: photo.naturalHeight,
  })

  // Every change of the transform comes through here and is clamped first. Dragging passes no
  // glide, as a transition would make the photo trail behind the finger.
  function show(next: ImageTransform, glides = false) {
    transform = clampImageTransform(next, viewport())
    const { scale, x, y } = transform
    photo.style.transition = glides ? 'transform 180ms ease-out' : ''
    photo.style.transform = `translate(${x}px, ${y}px) scale(${scale})`
    canvas.style.cursor = scale === 1 ? '' : grip ? 'grabbing' : 'grab'
  }
  const zoom = (scale: number, at: Point = { x: 0, y: 0 }, glides = false) =>
    show(zoomImageAt(transform, scale, at.x, at.y, viewport()), glides)

  // Points are measured from the canvas middle: with a canvas 800 wide at left 0, clientX 600
  // gives x = 200.
  function fromMiddle({ clientX, clientY }: MouseEvent): Point {
    const { left, top, width, height } = canvas.getBoundingClientRect()
    return { x: clientX - left - width / 2, y: clientY - top - height / 2 }
  }

  /** Where the fingers are, all in all, and how far apart. */
  function hold() {
    // A lone finger counts as both, so its spread is 0 and becomes 1; the ratio in move is then 1
    // and the scale stays. Of three fingers, the first two count.
    const [first, second = first] = [...pointers.values()]
    const at = { x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 }
    return { at, spread: Math.hypot(first.x - second.x, first.y - second.y) || 1 }
  }
  /** Each finger that comes or goes begins a grip of its own. */
  function takeGrip() {
    // Starting from the current transform keeps the photo from jumping when a finger is added or
    // lifted.
    grip = pointers.size ? { from: transform, ...hold() } : undefined
    show(transform)
  }

  function press(event: PointerEvent) {
    if (event.button !== 0) return
    // The second press of a double click calls off the closing that the first one set going.
    clearTimeout(closing)
    event.preventDefault()
    canvas.focus({ preventScroll: true })
    // Moves and the release reach the canvas even when the pointer has left it.
    canvas.setPointerCapture(event.pointerId)
    pointers.set(event.pointerId, fromMiddle(event))
    // A second finger ends the chance of a mere press.
    isPress = pointers.size === 1
    takeGrip()
  }

  function move(event: PointerEvent) {
    if (!grip || !pointers.has(event.pointerId)) return
    pointers.set(event.pointerId, fromMiddle(event))
    const { from, at: start } = grip
    const { at, spread } = hold()
    if (Math.hypot(at.x - start.x, at.y - start.y) > STILL_PX) isPress = false
    // Zooms about the point first held, then shifts by how far the middle has travelled. Fingers
    // going from 100 to 150 px apart turn scale 1 into 1.5; a middle 20 px further right adds 20
    // to x.
    const { scale, x, y } = zoomImageAt(
      from,
      (from.scale * spread) / grip.spread,
      start.x,
      start.y,
      viewport(),
    )
    show({ scale, x: x + at.x - start.x, y: y + at.y - start.y })
  }

  // Serves three endings, of which one finger may bring two: pointerup, then lostpointercapture.
  // The second finds no pointer and returns; otherwise it would clear isPress, which click still
  // has to read.
  function letGo(event: PointerEvent) {
    const end = pointers.get(event.pointerId)
    if (!grip || !end) return
    // Read before takeGrip replaces the grip, as the swipe is measured from where this one began.
    const { from, at } = grip
    const wasAlone = pointers.size === 1
    pointers.delete(event.pointerId)
    takeGrip()
    // A swipe needs the last finger, an unzoomed photo and no mouse; on a zoomed photo the same
    // movement has just dragged it.
    if (event.type !== 'pointerup') isPress = false
    else if (wasAlone && from.scale === 1 && event.pointerType !== 'mouse') swipe(end.x - at.x, end.y - at.y)
  }

  // Left by 80 and down by 10 steps to the next photo; down by 100 and straight closes. A slanted
  // 80 by 95 fits neither and does nothing.
  function swipe(x: number, y: number) {
    if (Math.abs(x) > SWIPE_PX && Math.abs(y) < ASTRAY_PX) step(x < 0 ? 1 : -1)
    else if (Math.abs(y) > ASTRAY_PX && Math.abs(x) < SWIPE_PX) close()
  }

  function click({ button, detail }: MouseEvent) {
    clearTimeout(closing)
    // Closing waits 300 ms, so that a second press can still turn it into a zoom. A click that
    // ended a drag has isPress false and closes nothing.
    if (button === 0 && detail === 1 && isPress) closing = setTimeout(close, DOUBLE_MS)
  }

  function turnWheel(event: WheelEvent) {
    event.preventDefault()
    clearTimeout(closing)
    isPress = false
    // Three lines become 3 × 16 = 48 px.
    const delta = event.deltaY * (WHEEL_UNITS[event.deltaMode] ?? canvas.clientHeight)
    const held = Math.max(-WHEEL_MOST, Math.min(WHEEL_MOST, delta))
    // The exponent makes turns cancel out: 100 px one way multiplies by e^0.6, about 1.82, and 100
    // px back divides by the same, unless a limit steps in. Browsers report a trackpad pinch as a
    // wheel with Ctrl, which gets the stronger factor.
    zoom(transform.scale * Math.exp(-held * (event.ctrlKey ? 0.01 : 0.006)), fromMiddle(event))
  }

  const nearer = (factor: number) => () => zoom(transform.scale * factor, undefined, true)
  // Arrows move the view, so the photo goes the other way: ArrowLeft shifts it 60 px to the right.
  const aside = (x: number, y: number) => () =>
    show({ scale: transform.scale, x: transform.x + x, y: transform.y + y }, true)
  const keys: Record<string, () => void> = {
    '+': nearer(KEY_ZOOM),
    '=': nearer(KEY_ZOOM),
    '-': nearer(1 / KEY_ZOOM),
    '0': () => zoom(1, undefined, true),
    ArrowLeft: aside(KEY_PX, 0),
    ArrowRight: aside(-KEY_PX, 0),
    ArrowUp: aside(0, KEY_PX),
    ArrowDown: aside(0, -KEY_PX),
  }
  function pressKey(event: KeyboardEvent) {
    // With Ctrl or Meta held, the key is left to the browser, such as its own zoom on Ctrl and 0.
    const run = !event.ctrlKey && !event.metaKey && keys[event.key]
    if (!run) return
    event.preventDefault()
    clearTimeout(closing)
    run()
  }

  canvas.addEventListener('pointerdown', press, { signal })
  canvas.addEventListener('pointermove', move, { signal })
  for (const end of ['pointerup', 'pointercancel', 'lostpointercapture'] as const)
    canvas.addEventListener(end, letGo, { signal })
  canvas.addEventListener('click', click, { signal })
  canvas.addEventListener(
    'dblclick',
    (event) => zoom(transform.scale > 1 ? 1 : NEAR, fromMiddle(event), true),
    {
      signal,
    },
  )
  // Must not be passive, or preventDefault in turnWheel would have no effect.
  canvas.addEventListener('wheel', turnWheel, { signal, passive: false })
  canvas.addEventListener('keydown', pressKey, { signal })
  // Before loading, the natural size is 0, so the limits have to be worked out again once it is
  // known. A resized canvas needs the same.
  photo.addEventListener('load', () => show(transform), { signal })
  const resized = new ResizeObserver(() => show(transform))
  resized.observe(canvas)

  return () => {
    listening.abort()
    // The abort signal covers the event listeners; the observer and the pending close have to be
    // ended separately.
    resized.disconnect()
    clearTimeout(closing)
  }
}
