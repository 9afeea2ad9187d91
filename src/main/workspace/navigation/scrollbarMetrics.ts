/**
 * Turns sizes in px into a thumb measured in fractions of its bar, and keeps offsets between 0 and
 * max.
 */
const MIN_THUMB_PX = 24

export type ScrollMetrics = { viewportWidth: number; contentWidth: number; offset: number }

/** Where a scrollbar's thumb stands; undefined when there is nothing to scroll. */
export function scrollbarThumb({ viewportWidth, contentWidth, offset }: ScrollMetrics) {
  const max = Math.max(0, contentWidth - viewportWidth)
  if (!max || !viewportWidth) return undefined
  // A viewport of 240 over 24,000 would give a thumb of 2.4 px; the minimum raises the fraction to
  // 24 / 240 = 0.1.
  const fraction = Math.min(1, Math.max(MIN_THUMB_PX / viewportWidth, viewportWidth / contentWidth))
  const current = clampOffset(offset, max)
  // The thumb's left edge has only 1 - fraction of the bar to cross, so at max it ends flush.
  return { max, current, fraction, start: (current / max) * (1 - fraction) }
}

export const clampOffset = (offset: number, max: number) => Math.min(max, Math.max(0, offset))
