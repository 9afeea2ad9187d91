const APART_SECONDS = 0.55

type Player = Pick<
  HTMLMediaElement,
  'currentTime' | 'paused' | 'volume' | 'muted' | 'playbackRate' | 'play' | 'pause' | 'addEventListener'
>

/** Keeps a film's sound, which is a file of its own, in step with its picture. */
export function keepInStep(film: Player, track: Player): () => void {
  const listening = new AbortController()
  const on = (events: readonly (keyof HTMLMediaElementEventMap)[], run: () => void) => {
    for (const event of events) film.addEventListener(event, run, { signal: listening.signal })
  }
  function follow() {
    if (film.paused) return track.pause()
    if (Math.abs(track.currentTime - film.currentTime) > APART_SECONDS) track.currentTime = film.currentTime
    if (track.paused) void track.play().catch(() => {}) // it is tried again with the next tick
  }
  function sound() {
    const { volume, muted, playbackRate } = film
    Object.assign(track, { volume, muted, playbackRate })
  }
  on(['playing', 'pause', 'timeupdate', 'seeked'], follow)
  on(['waiting', 'seeking', 'ended'], () => track.pause())
  on(['volumechange', 'ratechange'], sound)
  return () => {
    listening.abort()
    track.pause()
  }
}
