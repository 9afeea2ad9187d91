// Draws what a film shows right now as a small picture.

const LONGEST_SIDE = 320
/** The very first frames are often black. */
const SOON_S = 0.35

/** The moment that stands for the whole film. */
export const momentOfStill = (durationS: number): number =>
  durationS > 0 ? Math.min(SOON_S, durationS / 3) : SOON_S

/** `square`: the middle of it, as notes show it. Undefined when there is nothing to draw, or it may not be read. */
export function capture(film: HTMLVideoElement, square = false): string | undefined {
  const { videoWidth, videoHeight, readyState } = film
  if (readyState < HTMLMediaElement.HAVE_CURRENT_DATA || !videoWidth || !videoHeight) return undefined
  const side = Math.min(videoWidth, videoHeight)
  const [width, height] = square ? [side, side] : [videoWidth, videoHeight]
  const scale = square ? LONGEST_SIDE / side : Math.min(1, LONGEST_SIDE / Math.max(width, height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(width * scale))
  canvas.height = Math.max(1, Math.round(height * scale))
  const [left, top] = [(videoWidth - width) / 2, (videoHeight - height) / 2]
  try {
    canvas.getContext('2d')!.drawImage(film, left, top, width, height, 0, 0, canvas.width, canvas.height)
    return canvas.toDataURL('image/jpeg', 0.82)
  } catch {
    return undefined
  }
}

/** Lets go of file and decoder at once, not when somebody sweeps up. */
export function letGoOf(film: HTMLVideoElement) {
  film.pause()
  film.removeAttribute('src')
  film.load()
}
