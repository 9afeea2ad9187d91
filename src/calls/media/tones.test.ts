/*
 * Runs the call tones against a made-up audio context and a fake clock. Starting an oscillator
 * notes its frequency, and opening or closing a context moves a counter, so the test can tell what
 * sounded and whether the context was closed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { createCallTones } from './tones.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function setUp() {
  const heard: number[] = []
  const contexts = { open: 0 }
  const node = { connect() {}, disconnect() {} }
  const tones = createCallTones(() => {
    contexts.open += 1
    return {
      state: 'running',
      currentTime: 0,
      close: async () => void (contexts.open -= 1),
      createGain: () => ({ ...node, gain: { value: 1 } }),
      createOscillator() {
        const frequency = { value: 0 }
        return { ...node, frequency, start: () => void heard.push(frequency.value), stop() {} }
      },
    } as unknown as AudioContext
  })
  return { tones, heard, contexts }
}

test('one tone sounds at a time, in its own rhythm, and the loudspeakers are given back', async () => {
  const { tones, heard, contexts } = setUp()
  await tones.startIncomingCallRingtone()
  await tones.startIncomingCallRingtone()
  // The second start changes nothing, as that tone is already on. One burst comes at 0 ms and the
  // next at 2600 ms, each of two frequencies.
  await vi.advanceTimersByTimeAsync(2600)
  expect(heard).toEqual([440, 480, 440, 480])

  await tones.startOutgoingCallRingback()
  await vi.advanceTimersByTimeAsync(2999)
  expect(heard.slice(4)).toEqual([425])

  // The context closes a second after the stop, well within these ten.
  tones.stopCallTones()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(heard.slice(4)).toEqual([425])
  expect(contexts.open).toBe(0)
})
