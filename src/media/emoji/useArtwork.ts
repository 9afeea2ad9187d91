import { useSyncExternalStore } from 'react'

import type { Artwork } from './artwork.ts'

type Find = (emoji: string) => Artwork | undefined

let find: Find | undefined
let loading: Promise<void> | undefined
const waiting = new Set<() => void>()

function subscribe(tell: () => void) {
  waiting.add(tell)
  loading ??= import('./artwork.ts')
    .then(
      ({ artworkOf }) => artworkOf,
      () => () => undefined, // the font's own signs do
    )
    .then((found) => {
      find = found
      for (const listener of waiting) listener()
    })
  return () => void waiting.delete(tell)
}

/** Null as long as nobody knows whether there is any. */
export function useArtwork(emoji: string): Artwork | null | undefined {
  const known = useSyncExternalStore(subscribe, () => find)
  return known ? known(emoji) : null
}
