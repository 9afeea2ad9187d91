import { useSyncExternalStore } from 'react'

const LOOK_EVERY_MS = 60_000

// No timer until midnight: it would stand still while the computer sleeps.
function subscribe(look: () => void) {
  const timer = setInterval(look, LOOK_EVERY_MS)
  return () => clearInterval(timer)
}

/** For what is told by the day, and is told otherwise from midnight on, although nothing happened. */
export const useToday = () => useSyncExternalStore(subscribe, () => new Date().toDateString())
