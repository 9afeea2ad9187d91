// How large pictures stand in the chat. A frame never changes while the chat is open, whatever its picture turns out
// to be: the list must not move under somebody who reads.
import type { CSSProperties } from 'react'

import type { Message, MountedMessenger } from '../../messaging/index.ts'

export type Size = { width: number; height: number }

/** For a photo that nobody knows the size of. */
const UNKNOWN: Size = { width: 280, height: 210 }
const FILM_ASPECT = 28 / 19

const isSize = (size: Partial<Size> | undefined): size is Size =>
  !!size && [size.width, size.height].every((side) => Number.isFinite(side) && side! > 0)

export type PictureSizes = ReturnType<typeof createPictureSizes>

/** What an open chat remembers of its pictures. */
export function createPictureSizes({ messenger }: { messenger: Pick<MountedMessenger, 'foundation'> }) {
  const frames = new Map<string, Size>()
  const measured = new Map<string, Size>()
  const shown = new Set<string>()

  return {
    /** The frame's first size is its last one. */
    frameOf({ id, kind, attachment }: Message): Size | undefined {
      const known = frames.get(id)
      if (known) return known
      const { width = 0, height = 0 } = attachment ?? {}
      const size = [measured.get(id), { width, height }].find(isSize)
      const frame = size ?? (kind === 'image' ? UNKNOWN : undefined)
      if (frame) frames.set(id, frame)
      return frame
    },

    /** The true size is kept for the next time. */
    measure(id: string, natural: Size) {
      const size = { width: Math.round(natural.width), height: Math.round(natural.height) }
      const before = measured.get(id)
      if (!isSize(size) || (before?.width === size.width && before.height === size.height)) return
      measured.set(id, size)
      const cache = messenger.foundation?.caches.activeLocalCache()
      void cache?.rememberDimensions(id, size.width, size.height).catch(() => {})
    },

    /** A picture that was seen once in this chat is there at once when it comes back into view. */
    wasShown: (uri: string) => shown.has(uri),
    isShown: (uri: string) => void shown.add(uri),
  }
}

/** The stylesheet keeps the frame within the window; it is told width and aspect. */
export function frameStyle(size: Size | undefined): CSSProperties {
  const wide = size ? Math.max(160, size.width) : 280
  const aspect = size ? size.width / size.height : FILM_ASPECT
  return { '--wide': `${wide}px`, '--aspect': aspect } as CSSProperties
}

/** So high is the frame in a window of common size: a first guess for rows that were never drawn. */
export function guessedHeight(size: Size | undefined): number {
  const aspect = size ? size.width / size.height : FILM_ASPECT
  return Math.min(496, Math.max(96, Math.min(320, Math.max(160, size?.width ?? 280)) / aspect))
}
