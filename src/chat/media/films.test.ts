import { beforeEach, expect, test, vi } from 'vitest'

import type { Message } from '../../messaging/index.ts'
import { createFilms } from './films.ts'

beforeEach(() => void vi.useFakeTimers())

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
      const { films: ids, notes, isCalm } = films.store.getState()
      return [[...ids].join(' '), notes.map(({ id }) => id).join(' '), isCalm]
    },
  }
}

test.each([
  ['the newest three', ['film1', 'film2', 'text', 'film3', 'film4'], 'film4 film3 film2', ''],
  ['one of them is a note', ['film1', 'film2', 'film3', 'note1', 'note2'], 'film3 film2', 'note2 note1'],
  ['none without its file', ['film1', 'missing'], 'film1', ''],
])('of what is in view %s', (_, ids, films, notes) => {
  const { look, playing } = setUp()
  look(ids)
  expect(playing()).toEqual([films, notes, true])
})

test('nothing plays that rushes by, until the list has come to rest', () => {
  const { look, playing } = setUp()
  look(['film1'])
  vi.advanceTimersByTime(10_000)
  look(['film2'], -120)
  expect(playing()).toEqual(['film2', '', true])
  vi.advanceTimersByTime(100)
  look(['film3', 'note'], -400)
  expect(playing()).toEqual(['', 'note', false])
  vi.advanceTimersByTime(100)
  look(['film4'], -410) // it runs out
  vi.advanceTimersByTime(219)
  expect(playing()).toEqual(['', '', false])
  vi.advanceTimersByTime(1)
  expect(playing()).toEqual(['film4', '', true])
})
