import { useSyncExternalStore } from 'react'

let reduced: MediaQueryList | undefined
const query = () => (reduced ??= matchMedia('(prefers-reduced-motion: reduce)'))

function subscribe(listener: () => void) {
  query().addEventListener('change', listener)
  return () => query().removeEventListener('change', listener)
}

/** For what style sheets can't keep still, such as pictures that move by themselves. */
export const useReducedMotion = () => useSyncExternalStore(subscribe, () => query().matches)
