/*
 * An `AppState` that tests steer by hand, with its listeners and two flags held in one closure.
 * The setters change their flag before they tell the listeners, so one that asks back gets the new
 * answer; `tell` alone announces a change and leaves the flags as they are.
 */
import type { AppState } from '../surroundings.ts'

type Change = 'active' | 'inactive' | 'focus' | 'online'

export type TestAppState = AppState & {
  setActive(active: boolean): void
  setForeground(foreground: boolean): void
  tell(change: Change): void
}

export function createTestAppState(): TestAppState {
  const listeners = new Set<(change: Change) => void>()
  let active = true
  let foreground = true
  const tell = (change: Change) => {
    for (const listener of listeners) listener(change)
  }
  return {
    isActive: () => active,
    isForeground: () => active && foreground,
    observe(listener) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    tell,
    setActive(next) {
      active = next
      tell(next ? 'active' : 'inactive')
    },
    setForeground(next) {
      foreground = next
      tell('focus')
    },
  }
}
