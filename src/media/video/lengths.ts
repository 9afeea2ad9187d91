// Films and notes tell their length differently: a film is rounded, a note counts every second it has begun.

/** Longer is no film, but a number that somebody made up. */
const LONGEST_S = 24 * 60 * 60

const clock = (seconds: number) => `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`

export function filmLength(durationMs = 0): string | undefined {
  const seconds = Math.max(1, Math.round(durationMs / 1000))
  return durationMs > 0 && seconds <= LONGEST_S ? clock(seconds) : undefined
}

export const videoNoteTime = (durationMs = 0): string =>
  clock(Math.min(LONGEST_S, Math.max(0, Math.ceil(durationMs / 1000) || 0)))
