/*
 * Checks, for each reason to hold media back, what may still play beside it, that silence comes at
 * once and that sound and movement return only after 220 ms.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createStore } from 'zustand/vanilla'

import { createPlaying, type InTheWay } from './playing.ts'

beforeEach(() => void vi.useFakeTimers())

test.each<[InTheWay, playing: string[]]>([
  ['hidden', []],
  ['call', []],
  ['recordingNote', []],
  ['unseen', ['notes', 'voice']],
  ['recordingVoice', ['videos', 'pictures', 'notes']],
  ['overlay', ['pictures', 'voice']],
  ['panel', ['pictures', 'notes', 'voice']],
])('beside "%s" only %o may play', (reason, expected) => {
  const playing = createPlaying()
  const players = () =>
    Object.entries(playing.store.getState()).flatMap(([player, may]) => (may ? [player] : []))
  // A new store starts with everything off and no timer; coming and leaving once sets the timer
  // going.
  const leave = playing.waitFor('hidden')
  leave()
  expect(players()).toEqual([])
  vi.advanceTimersByTime(220)
  expect(players()).toEqual(['videos', 'pictures', 'notes', 'voice'])

  const part = { store: createStore(() => ({ open: false })) }
  playing.waitWhile(reason, part, ({ open }) => open)
  part.store.setState({ open: true })
  expect(players()).toEqual(expected)
  // A second holder of the same reason counts by itself, so the first one's leaving changes
  // nothing.
  const other = playing.waitFor(reason)
  part.store.setState({ open: false })
  vi.advanceTimersByTime(1000)
  expect(players()).toEqual(expected) // the other one is still there
  other()
  vi.advanceTimersByTime(220)
  expect(players()).toHaveLength(4)
})
