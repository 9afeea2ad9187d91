/*
 * Drives the people search with a fake clock and with promises that the tests settle themselves.
 * That makes the pause of 280 ms exact and lets answers arrive late, out of order or as failures.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createPeopleSearch } from './peopleSearch.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Questions are answered by hand, in any order. */
function setUp() {
  // Keeps each question with its resolve and reject, in the order asked, so that asked[0] is the
  // oldest.
  const asked: (PromiseWithResolvers<void> & { query: string })[] = []
  const search = createPeopleSearch({
    search(query) {
      const question = { query, ...Promise.withResolvers<void>() }
      asked.push(question)
      return question.promise
    },
  })
  return { search, asked, phase: () => search.store.getState().phase }
}

test('one question for a word, after its last letter, and none for blanks and capitals', async () => {
  const { search, asked, phase } = setUp()
  // Each new query restarts the pause, so 279 ms after each of five texts still asks nothing; one
  // more millisecond completes the last pause.
  for (const text of ['@', '@o', '@ol', '@olg', ' @Olga']) {
    search.type(text)
    vi.advanceTimersByTime(279)
  }
  expect(asked).toEqual([])
  vi.advanceTimersByTime(1)
  expect(asked.map(({ query }) => query)).toEqual(['@olga'])
  asked[0].resolve()
  // Advancing by 0 moves no timer but lets the promise callbacks run, and the phase changes in
  // those.
  await vi.advanceTimersByTimeAsync(0)

  search.type('@olga  ')
  expect(phase()).toBe('answered')
  // The "@" doesn't count towards the two letters needed, so this is one letter and too short.
  search.type('@o')
  expect(phase()).toBe('tooShort')
  vi.advanceTimersByTime(1000)
  expect(asked).toHaveLength(1)
})

test('the answer to an older question changes nothing; a failed one can be asked again', async () => {
  const { search, asked, phase } = setUp()
  search.type('ol')
  vi.advanceTimersByTime(280)
  search.type('olga')
  // Typing "olga" has already raised the run number, so this rejection belongs to an older run and
  // must not show as a failure.
  asked[0].reject(new Error('offline'))
  await vi.advanceTimersByTimeAsync(280)
  expect(phase()).toBe('searching')
  asked[1].reject(new Error('offline'))
  await vi.advanceTimersByTimeAsync(0)
  expect(phase()).toBe('failed')

  search.retry()
  await vi.advanceTimersByTimeAsync(280)
  asked[2].resolve()
  await vi.advanceTimersByTimeAsync(0)
  expect(phase()).toBe('answered')
})

test('a search that was covered goes on when it is seen again', async () => {
  const { search, asked, phase } = setUp()
  const cover = search.show()
  search.type('olga')
  // Covering clears the timer but leaves the phase at searching, which is how the next show knows
  // that it has to ask, after a full new pause.
  cover()
  vi.advanceTimersByTime(1000)
  expect(asked).toHaveLength(0)
  search.show()
  vi.advanceTimersByTime(280)
  asked[0].resolve()
  await vi.advanceTimersByTimeAsync(0)
  expect(phase()).toBe('answered')
})
