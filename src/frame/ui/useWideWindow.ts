import { useSyncExternalStore } from 'react'

/** From here on there is room for a chat beside the list. */
export const WIDE_PX = 900

const query = () => matchMedia(`(min-width: ${WIDE_PX}px)`)

function subscribe(listener: () => void) {
  const wide = query()
  wide.addEventListener('change', listener)
  return () => wide.removeEventListener('change', listener)
}

export const useWideWindow = () => useSyncExternalStore(subscribe, () => query().matches)
