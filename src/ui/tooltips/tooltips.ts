const PATIENCE_MS = 450
/** Whoever moves on to the next button goes on reading. */
const READING_MS = 400

/** Names every button that shows an icon alone, wherever it stands, while the pointer rests on it. */
export function startTooltips(tip: HTMLElement): () => void {
  const listening = new AbortController()
  let over: HTMLElement | null = null
  let timer: ReturnType<typeof setTimeout> | undefined
  let hiddenAt = -Infinity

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

  function move({ target, pointerType, buttons }: PointerEvent) {
    const button = (target as Element).closest<HTMLElement>('button[aria-label]')
    if (button === over) return
    hide()
    over = button
    const isPressing = buttons > 0
    if (!button || button.innerText.trim() || pointerType === 'touch' || isPressing) return
    const isReading = performance.now() - hiddenAt < READING_MS
    timer = setTimeout(() => show(button), isReading ? 0 : PATIENCE_MS)
  }

  const options = { capture: true, passive: true, signal: listening.signal }
  document.addEventListener('pointerover', move, options)
  document.documentElement.addEventListener('pointerleave', () => (hide(), (over = null)), options)
  for (const event of ['pointerdown', 'keydown', 'wheel']) document.addEventListener(event, hide, options)

  return () => {
    hide()
    listening.abort()
  }
}
