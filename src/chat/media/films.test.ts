/*
 * Checks which films and notes may move, by feeding lists and scroll positions to the real
 * createFilms under fake timers. Date.now is faked along with them, so advancing the timers also
 * sets the scroll speed.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import type { Message } from '../../messaging/index.ts'
import { createFilms } from './films.ts'

beforeEach(() => void vi.useFakeTimers())

/**
 * The start of the id decides what is made: "text", "missing" (a film without a local file),
 * "note", or else a plain film.
 */
const message = (id: string) =>
  ({
    id,
    kind: id.startsWith('text') ? 'text' : 'video',
    attachment: id.startsWith('text')
      ? undefined
      : {
          mimeType: 'video/mp4',
          kind: 'video',
          localUri: id.startsWith('missing') ? undefined : `blob:${id}`,
          videoNote: id.startsWith('note') ? { version: 1 } : undefined,
        },
  }) as Message

function setUp() {
  const films = createFilms({ now: Date.now, stills: { inView: () => {} } })
  return {
    look: (ids: string[], top = 0) => films.inView(ids.map(message), top),
    playing: () => {
      const { moving } = films.store.getState()
      return [...moving].join(' ')
    },
  }
}

// A note in view takes one of the three places, so two films remain, while both notes stay listed.
test.each([
  ['the newest three', ['film1', 'film2', 'text', 'film3', 'film4'], 'film4 film3 film2'],
  ['one of them is a note', ['film1', 'film2', 'film3', 'note1', 'note2'], 'film3 film2 note2 note1'],
  ['none without its file', ['film1', 'missing'], 'film1'],
])('of what is in view %s', (_, ids, expected) => {
  const { look, playing } = setUp()
  look(ids)
  expect(playing()).toBe(expected)
})

test('while the list moves, what plays goes on and nothing new begins; nothing plays that rushes by', () => {
  const { look, playing } = setUp()
  look(['film1', 'film2'])
  vi.advanceTimersByTime(10_000)
  // Elapsed time counts for at most 100 ms, which allows 135 px; 100 px is therefore slow, and
  // film3 has to wait.
  look(['film2', 'film3'], -100)
  expect(playing()).toBe('film2')
  vi.advanceTimersByTime(219)
  expect(playing()).toBe('film2')
  vi.advanceTimersByTime(1)
  expect(playing()).toBe('film3 film2')
  // 200 px is more than 135, so even film2's neighbour that was playing stops.
  look(['film3'], -300)
  expect(playing()).toBe('')
  vi.advanceTimersByTime(100)
  // 10 px is slow again, but nothing was moving before, so nothing may go on until 220 ms of rest.
  look(['film3'], -310) // it runs out
  expect(playing()).toBe('')
  vi.advanceTimersByTime(220)
  expect(playing()).toBe('film3')
})
