/*
 * Drives keepInStep with two fake players and no real media. Events are sent to the film by hand,
 * and what is compared is the track's pause state, time and volume after each. The steps build on
 * one another, so their order matters.
 */
import { expect, test } from 'vitest'

import { keepInStep } from './soundtrack.ts'

const player = () =>
  Object.assign(new EventTarget(), {
    currentTime: 0,
    paused: true,
    volume: 1,
    muted: false,
    playbackRate: 1,
    // Async as in a real player, yet paused changes before the promise is returned, so tell sees
    // it at once.
    async play() {
      this.paused = false
    },
    pause() {
      this.paused = true
    },
  })

test("a film's own sound starts, stops and stays with its picture", () => {
  const [film, track] = [player(), player()]
  // Changes the film first and then sends the event, since the handlers read the film's state.
  const tell = (event: string, change: Partial<typeof film> = {}) => {
    Object.assign(film, change)
    film.dispatchEvent(new Event(event))
    return [track.paused, track.currentTime, track.volume]
  }
  const stop = keepInStep(film, track)
  expect(tell('playing', { paused: false })).toEqual([false, 0, 1])
  // 0.5 s apart is within the allowed 0.55, so the track isn't moved; 0.6 exceeds it and sets the
  // time.
  expect(tell('timeupdate', { currentTime: 0.5 })).toEqual([false, 0, 1]) // nobody hears that
  expect(tell('timeupdate', { currentTime: 0.6 })).toEqual([false, 0.6, 1])
  expect(tell('volumechange', { volume: 0.2 })).toEqual([false, 0.6, 0.2])
  expect(tell('waiting')).toEqual([true, 0.6, 0.2])
  expect(tell('playing')).toEqual([false, 0.6, 0.2])
  expect(tell('pause', { paused: true })).toEqual([true, 0.6, 0.2])
  tell('playing', { paused: false })
  // The film still counts as playing here, so a listener left behind would start the track again.
  stop()
  expect(tell('timeupdate')).toEqual([true, 0.6, 0.2])
})
