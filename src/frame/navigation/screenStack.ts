import type { Location, NavigationType } from 'react-router'

export type OpenScreen = {
  key: string
  /** Which route it shows. */
  screen: string
  location: Location
}

// Deeper ones are built anew when somebody really goes that far back.
const KEPT = 8

/** The screens that are open after a navigation; the last one is on top. */
export function followNavigation(
  stack: readonly OpenScreen[],
  location: Location,
  action: `${NavigationType}`,
  screenAt: (location: Location) => string,
): readonly OpenScreen[] {
  const screen = screenAt(location)
  const opened = { key: location.key, screen, location }
  const top = stack.at(-1)

  if (action === 'POP') {
    const place = stack.findLastIndex((open) => open.location.key === location.key)
    return place < 0 ? [opened] : stack.slice(0, place + 1)
  }
  if (action === 'PUSH' || !top) return [...stack, opened].slice(-KEPT)
  // Another chat in the same screen, or another panel: the screen stays and gets new parameters.
  return [...stack.slice(0, -1), top.screen === screen ? { ...top, location } : opened]
}
