const PATIENCE_MS = 450
/** Whoever moves on to the next button goes on reading. */
const READING_MS = 400

/** Names every button that shows an icon alone, wherever it stands, while the pointer rests on it. */
export function startTooltips(tip: HTMLElement): () => void {
  const listening = new AbortController()
  let over: HTMLElement | null = null
  let timer: ReturnType<typeof setTimeout> | undefined
  let hiddenAt = -Infinity
  let pressedAt: { x: number; y: number } | undefined

  function hide() {
    clearTimeout(timer)
    if (!tip.matches(':popover-open')) return
    tip.hidePopover()
    over?.style.removeProperty('anchor-name')
    hiddenAt = performance.now()
  }

  function show(button: HTMLElement) {
    if (!button.isConnected) return
    tip.textContent = button.ariaLabel
    button.style.setProperty('anchor-name', '--tooltip')
    tip.showPopover() // above an open dialog too
  }

  function move({ target, pointerType, buttons, x, y }: PointerEvent) {
    const button = (target as Element).closest<HTMLElement>('button[aria-label]')
    if (button === over) return
    hide()
    over = button
    const isPressing = buttons > 0
    // What a press brings under a resting pointer isn't being asked for its name.
    const hasRested = x === pressedAt?.x && y === pressedAt.y
    if (!button || button.innerText.trim() || pointerType === 'touch' || isPressing || hasRested) return
    const isReading = performance.now() - hiddenAt < READING_MS
    timer = setTimeout(() => show(button), isReading ? 0 : PATIENCE_MS)
  }

  const press = ({ x, y }: PointerEvent) => {
    pressedAt = { x, y }
    hide()
  }

  const options = { capture: true, passive: true, signal: listening.signal }
  document.addEventListener('pointerover', move, options)
  document.documentElement.addEventListener('pointerleave', () => (hide(), (over = null)), options)
  document.addEventListener('pointerdown', press, options)
  for (const event of ['keydown', 'wheel']) document.addEventListener(event, hide, options)

  return () => {
    hide()
    listening.abort()
  }
}
