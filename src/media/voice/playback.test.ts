/*
 * Runs the playback against fake players, a fake clock and files that come, fail or never arrive.
 * Each test sets up four messages, a to d, and drives them through toggle, hold, drag and allow.
 * It then looks at three things: which player sounds, what the store says, and which files are
 * still lent out. Asking what is heard also lets waiting promises settle, so it often comes before
 * the other checks.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { createSound } from '../sound.ts'
import { createVoicePlayback, type VoiceTrack } from './playback.ts'

/** A player of files that last ten seconds. */
class FakeAudio extends EventTarget {
  /**
   * Every player made during a test, the oldest first, so that a forgotten one that still sounds
   * is noticed.
   */
  static all: FakeAudio[] = []
  src = ''
  currentTime = 0
  /**
   * Unknown until it plays, as with a real player before its file is read.
   */
  duration = NaN
  paused = true
  ended = false
  constructor() {
    super()
    FakeAudio.all.push(this)
  }
  async play() {
    this.paused = false
    // The name matters: the playback ignores an AbortError but takes this one for a failure.
    if (this.src === 'broken') throw new DOMException('', 'NotSupportedError')
    this.duration = 10
    // Sent in this order: the length is known before the position is first reported.
    for (const event of ['durationchange', 'loadeddata', 'playing']) this.dispatchEvent(new Event(event))
  }
  pause() {
    this.paused = true
  }
  removeAttribute() {
    this.src = ''
  }
  load() {}
  /**
   * Both flags are set before the event, as a listener may look at them.
   */
  end() {
    this.ended = this.paused = true
    this.dispatchEvent(new Event('ended'))
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('Audio', FakeAudio)
  // Never calls back, so the position is read once when playing starts and doesn't run on in a
  // loop.
  vi.stubGlobal('requestAnimationFrame', () => 0)
  FakeAudio.all = []
})

/**
 * Files are named by message id; one that isn't named comes at once, with its id as the address.
 * That way the src of a player tells which message it plays.
 */
function setUp(files: Record<string, () => string | Promise<string>> = {}) {
  // Ids of files that were taken and not yet given back; what remains here at the end was leaked.
  const lent: string[] = []
  const tracks: VoiceTrack[] = ['a', 'b', 'c', 'd'].map((id) => ({ id, createdAt: id, durationMs: 4000 }))
  const sound = createSound()
  const playback = createVoicePlayback({
    async take(id) {
      const uri = await (files[id]?.() ?? id)
      lent.push(id)
      return { uri, release: () => void lent.splice(lent.indexOf(id), 1) }
    },
    tracks: () => tracks,
    // Compared by identity: a track counts as deleted once it is spliced out of the list.
    isGone: (track) => !tracks.includes(track),
    sound,
    now: () => 0,
  })
  playback.allow(true)
  return {
    playback,
    tracks,
    sound,
    lent,
    /** What sounds, and how many players do. */
    async heard() {
      // Moves the clock by nothing, yet lets the promises of take and play run.
      await vi.advanceTimersByTimeAsync(0)
      const playing = FakeAudio.all.filter(({ src, paused }) => src && !paused)
      expect(playing.length).toBeLessThan(2)
      return playing[0]?.src
    },
    state() {
      const { id, playing, loading, failed, position } = playback.store.getState()
      // Falsy parts drop out, so position 0 doesn't appear and an idle store gives an empty list.
      return [id, position, playing && 'playing', loading && 'loading', failed && 'failed'].filter(Boolean)
    },
  }
}
const player = () => FakeAudio.all.at(-1)!

test('those that came after it follow, without what was deleted or has run out meanwhile', async () => {
  const { playback, tracks, heard, lent } = setUp()
  playback.toggle('a')
  expect(await heard()).toBe('a')
  tracks.splice(1, 1)
  // With b removed this is c, the same object the queue already holds, and its date lies before
  // the clock's 0. Of b, c and d only d is left to play.
  tracks[1].expiresAt = '1969-01-01'
  player().end()
  expect(await heard()).toBe('d')
  expect(lent).toEqual(['d'])
  player().end()
  expect(await heard()).toBeUndefined()
  expect(lent).toEqual([])
})

test('a second press gives up a file that is still on its way; it is given back when it comes', async () => {
  const file = Promise.withResolvers<string>()
  const { playback, heard, lent, state } = setUp({ a: () => file.promise })
  playback.toggle('a')
  expect(state()).toEqual(['a', 'playing', 'loading'])
  playback.toggle('a')
  file.resolve('a')
  // The file is taken only after the second press, so its release must come from the aborted
  // request itself.
  expect([await heard(), lent, state()]).toEqual([undefined, [], []])
})

test.each<[string, () => string | Promise<string>]>([
  ['that never comes', () => new Promise<string>(() => {})],
  ['that can’t be had', () => Promise.reject(new Error('gone'))],
  ['that can’t be played', () => 'broken'],
])('a file %s is a failure, and another press tries again', async (_, file) => {
  const files = { a: file }
  const { playback, heard, lent, state } = setUp(files)
  playback.toggle('a')
  // As long as the playback's patience, so even a file that never comes has failed by now.
  await vi.advanceTimersByTimeAsync(20_000)
  expect([lent, state()]).toEqual([[], ['a', 'failed']])
  // Files are looked up anew at each take, so the next press gets this one.
  files.a = () => 'a'
  playback.toggle('a')
  expect(await heard()).toBe('a')
})

test('a drag begins the message there, also before its file has come, and never ends in silence', async () => {
  const file = Promise.withResolvers<string>()
  const { playback, heard, state } = setUp({ b: () => file.promise })
  playback.toggle('a')
  await heard()
  playback.hold('b')
  playback.drag('b', 0.5)
  // Half of the four seconds the message claims. Opening b has silenced a, and b itself waits
  // while it is held.
  expect([await heard(), state()]).toEqual([undefined, ['b', 2, 'loading']])
  playback.drag('b', 0.75, { letGo: true })
  file.resolve('b')
  expect([await heard(), player().currentTime]).toEqual(['b', 3])

  playback.toggle('b')
  expect(await heard()).toBeUndefined()
  playback.hold('b')
  // Far beyond 1, it is cut to the end. The player has meanwhile said ten seconds, which replaced
  // the four.
  playback.drag('b', 7, { letGo: true })
  expect(await heard()).toBe('b')
  expect(player().currentTime).toBeCloseTo(9.9) // at its very end it would begin anew
})

test('whoever begins to sound elsewhere is heard alone, and where nothing may play nothing does', async () => {
  const { playback, sound, heard, state } = setUp()
  playback.toggle('a')
  await heard()
  const silence = vi.fn()
  sound.take(silence)
  // Being silenced is a pause and not a stop: a stays the current message, and the next press goes
  // on with it.
  expect([await heard(), state()]).toEqual([undefined, ['a']])
  playback.toggle('a')
  expect([await heard(), silence.mock.calls.length]).toEqual(['a', 1])
  playback.allow(false)
  playback.toggle('b')
  // Forbidding playback clears the store, and neither a press nor a hold gets past it.
  expect([await heard(), playback.hold('b'), state()]).toEqual([undefined, false, []])
})
