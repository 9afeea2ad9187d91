import { useSyncExternalStore } from 'react'

/** From here on there is room for a chat beside the list. */
const WIDE_PX = 900

let wide: MediaQueryList | undefined
const query = () => (wide ??= matchMedia(`(min-width: ${WIDE_PX}px)`))

function subscribe(listener: () => void) {
  query().addEventListener('change', listener)
  return () => query().removeEventListener('change', listener)
}

export const useWideWindow = () => useSyncExternalStore(subscribe, () => query().matches)
