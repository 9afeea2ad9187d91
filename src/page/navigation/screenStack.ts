import type { Place, Step } from './router.ts'

export type OpenScreen = {
  key: string
  /** What shows it, as the route table names it. */
  stack: string
  place: Place
}

// Deeper ones are built anew when somebody really goes that far back.
const KEPT = 8
const TABS = '(tabs)'

/** The screens that are open after a step; the last one is on top. */
export function followStep(
  open: readonly OpenScreen[],
  place: Place,
  step: Step,
  stackOf: (path: string) => string,
): readonly OpenScreen[] {
  const opened = { key: place.key, stack: stackOf(place.path), place }
  const top = open.at(-1)

  if (step === 'back') {
    const found = open.findLastIndex((screen) => screen.place.key === place.key)
    return found < 0 ? [opened] : open.slice(0, found + 1)
  }
  if (step === 'push' || !top) return [...open, opened].slice(-KEPT)
  // Nothing stays open above the tabs, or below them.
  if (opened.stack === TABS) return [{ ...(open.find(({ stack }) => stack === TABS) ?? opened), place }]
  // Another chat in the same screen, or another panel: the screen stays and gets new parameters.
  return [...open.slice(0, -1), top.stack === opened.stack ? { ...top, place } : opened]
}
