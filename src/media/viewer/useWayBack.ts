/*
 * While the viewer is on view, listens on the window for the back keys and the mouse's back
 * button, and calls back instead. Listening in the capture phase lets it swallow these events
 * before elements further in receive them.
 */
import { useEffect, useEffectEvent } from 'react'

const BACK_BUTTON = 3

const isBackKey = ({ key, altKey, metaKey }: KeyboardEvent) =>
  key === 'BrowserBack' ||
  (altKey && key === 'ArrowLeft') ||
  (metaKey && (key === '[' || key === 'ArrowLeft'))

/** The keys and the mouse button that lead back lead out of here, not to the screen before. */
export function useWayBack(isHere: boolean, back: () => void) {
  // Keeps the listeners in place while back changes with each render, such as when a menu opens.
  const goBack = useEffectEvent(back)
  useEffect(() => {
    if (!isHere) return undefined
    const listening = new AbortController()
    const options = { capture: true, signal: listening.signal }
    const take = (event: Event) => {
      event.preventDefault()
      event.stopPropagation()
    }
    addEventListener('keydown', (event) => isBackKey(event) && (take(event), goBack()), options)
    // Pressing is merely swallowed; letting go leads back, so one click of the button counts once.
    addEventListener('mousedown', (event) => event.button === BACK_BUTTON && take(event), options)
    addEventListener('mouseup', (event) => event.button === BACK_BUTTON && (take(event), goBack()), options)
    return () => listening.abort()
  }, [isHere])
}
