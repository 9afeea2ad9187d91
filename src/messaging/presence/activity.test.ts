/*
 * Both halves of the activity code run on times given by hand, with no timer and no network. The
 * first test moves one clock in half-second steps and notes what the publisher sends; the second
 * hands events to a receiver and asks at chosen moments which kind wins.
 */
import { expect, test } from 'vitest'

import { createActivityPublisher, createPeerActivity, type ActivityEvent } from './activity.ts'

/**
 * Padding gives the 36 characters without which the receiver drops an event.
 */
const session = (n: number) => `00000000-0000-4000-8000-${String(n).padStart(12, '0')}`

test('typing is told at once, repeated once a second, and ends by itself', () => {
  let time = 0
  const told: [number, string][] = []
  const publisher = createActivityPublisher({ send: ({ kind }) => told.push([time, kind]), now: () => time })
  publisher.input(true) // nobody is connected yet
  publisher.connected(true)
  // The input at 1000 makes typing last until 3000, where 3000 - 1000 is no longer below 2000. The
  // loop leaves the clock at 3500.
  for (time = 500; time <= 3000; time += 500) {
    if (time === 1000) publisher.input(true)
    publisher.tick()
  }
  publisher.record('video')
  publisher.stop()
  expect(told).toEqual([
    [0, 'typing'],
    [1000, 'typing'],
    [2000, 'typing'],
    [3000, 'idle'],
    [3500, 'video'],
    [3500, 'idle'],
  ])
})

test('the strongest of several windows counts, each for as long as it is heard', () => {
  const peer = createPeerActivity()
  const hear = (n: number, sequence: number, kind: ActivityEvent['kind'], at: number) =>
    peer.receive({ session: session(n), sequence, kind }, at)
  hear(1, 1, 'typing', 0)
  hear(2, 1, 'voice', 1000)
  expect(peer.current(1000)).toBe('voice')
  // Sequence 1 was already heard from this window, so the new kind is ignored.
  hear(2, 1, 'video', 1000) // a repetition
  hear(2, 2, 'idle', 1500)
  expect(peer.current(1500)).toBe('typing')
  expect(peer.current(4000)).toBe('idle')
  peer.receive({ session: 'x', sequence: 1, kind: 'typing' }, 4000)
  peer.receive({ session: session(3), sequence: 0.5, kind: 'typing' }, 4000)
  expect(peer.current(4000)).toBe('idle')
})
