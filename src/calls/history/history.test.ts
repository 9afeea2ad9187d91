/*
 * Tests how histories of calls are merged, sorted, named and paged, without a network. Calls are
 * written as short ids whose number is their age in minutes, so `a1 a2` is a list with the newest
 * first. Scripted answers stand in for the service, and the tests compare both what is shown and,
 * where it matters, which cursors were asked for. The reader is given a clock that stands still at
 * noon, so ages never depend on when the tests run.
 */
import { expect, test } from 'vitest'

import type { CallHistoryEntry, CallOutcome, RecentCall } from './entries.ts'
import { callHistoryLabelKey, newestFirst } from './entries.ts'
import type { CallHistoryPage } from './historyService.ts'
import { createCallHistoryReader } from './reader.ts'
import { createRecentCalls } from './recentCalls.ts'

const NOON = Date.parse('2026-10-15T12:00:00Z')

/** `a9` was called nine minutes before noon. */
const call = (id: string): CallHistoryEntry => ({
  id,
  createdAt: new Date(NOON - Number(id.slice(1)) * 60_000).toISOString(),
  mediaKind: 'audio',
  direction: 'incoming',
  outcome: 'missed',
})
/**
 * An empty string makes a page without calls, since splitting it would give one empty id. `more`
 * comes last and overrides the defaults.
 */
const page = (ids: string, more: Partial<CallHistoryPage> = {}): CallHistoryPage => ({
  items: ids ? ids.split(' ').map(call) : [],
  hasMore: false,
  clearedAt: null,
  deletionRevision: null,
  ...more,
})

/** Answers one after another, and notes what was asked for. */
function answering<Page>(answers: (Page | Error)[]) {
  const asked: (string | undefined)[] = []
  async function load(cursor?: { id: string }) {
    // Noted before anything can fail, so failed loads count too. `undefined` stands for the newest
    // page.
    asked.push(cursor?.id)
    const answer = answers.shift()
    // The reader and the recent calls both catch this, so one request too many shows up in `asked`
    // rather than as a thrown error.
    if (!answer || answer instanceof Error) throw answer ?? new Error('asked once too often')
    return answer
  }
  return { asked, load }
}

function openReader(...answers: (CallHistoryPage | Error)[]) {
  const { asked, load } = answering(answers)
  const reader = createCallHistoryReader({ load, now: () => NOON })
  const shown = () =>
    reader.store
      .getState()
      .items.map(({ id }) => id)
      .join(' ')
  return { reader, asked, shown }
}
/**
 * `start` gives no promise to wait for. A timer runs only after the promises already resolving are
 * through, which is enough for answers that come at once.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))

const more = { hasMore: true }
const hidden = { deletionRevision: '2026-10-15T12:00:00Z' }

// Each row holds a name, the answers, the verbs called after `start`, the ids shown at the end and
// the cursors asked for. In the first row the refresh brings `a0 a2` with more to come: it
// replaces everything down to a2, so a1 goes while a3 and a4 stay, and the next older page still
// begins after a4.
test.each<[string, (CallHistoryPage | Error)[], ('older' | 'refresh')[], string, (string | undefined)[]]>([
  [
    'older pages follow the oldest known call, also after a refresh',
    [page('a1 a2', more), page('a3 a4', more), page('a0 a2', more), page('a5')],
    ['older', 'refresh', 'older'],
    'a0 a2 a3 a4 a5', // a1 is gone from the service
    [undefined, 'a2', undefined, 'a4'],
  ],
  [
    'a whole history replaces what was known',
    [page('a1 a2', more), page('a3'), page('a1')],
    ['older', 'refresh'],
    'a1',
    [undefined, 'a2', undefined],
  ],
  [
    'a failed load changes nothing',
    [page('a1'), new Error('offline')],
    ['refresh'],
    'a1',
    [undefined, undefined],
  ],
  [
    'an older page of a history that was changed meanwhile is dropped, and the newest is read again',
    [page('a1 a2', more), page('a3', hidden), page('a1', { ...hidden, ...more })],
    ['older'],
    'a1',
    [undefined, 'a2', undefined],
  ],
  [
    'what was cleared goes at once',
    [page('a1 a2', more), page('a3'), page('a0', { ...more, clearedAt: call('a1').createdAt })],
    ['older', 'refresh'],
    'a0',
    [undefined, 'a2', undefined],
  ],
])('a chat’s history: %s', async (_, answers, verbs, expected, cursors) => {
  const { reader, asked, shown } = openReader(...answers)
  reader.start()
  await settled()
  // One after another, as a verb called during a load would only be noted for later. A read that
  // follows from another is awaited with it, such as the refresh after a dropped older page.
  for (const verb of verbs) await reader[verb]()
  expect(shown()).toBe(expected)
  expect(asked).toEqual(cursors)
})

test('what a chat keeps no longer stays away, whatever the next page holds; so does what was hidden', async () => {
  const { reader, shown } = openReader(page('a1 a2 a30'), page('a1 a2 a30'))
  // With 20 minutes kept, a30 is ten minutes too old at noon, while a1 and a2 stay. The limit is
  // set before the first load and has to hold for its answer.
  reader.prune(20)
  reader.start()
  await settled()
  reader.remove(['a2'])
  // The same page brings a2 and a30 again, and neither may come back.
  await reader.refresh()
  expect(shown()).toBe('a1')
})

test('a load that nobody waits for any more is dropped; whoever comes back reads anew', async () => {
  const { reader, shown } = openReader(page('a1'), page('a2'))
  // Started and ended at once: the load is already on its way and uses up the first answer, which
  // must change neither the calls nor `ready`.
  reader.start()()
  await settled()
  expect([shown(), reader.store.getState().ready]).toEqual(['', false])
  reader.start()
  await settled()
  expect([shown(), reader.store.getState().ready]).toEqual(['a2', true])
})

test('calls are sorted to the microsecond, and by id within it', () => {
  const at = (id: string, createdAt: string) => ({ id, createdAt })
  const sorted = [
    at('a', '2026-10-15T12:00:00.12345Z'),
    at('b', '2026-10-15T12:00:00.12346Z'),
    at('c', '2026-10-15T12:00:00.12345+00:00'),
    at('d', '2026-10-15T12:00:00.123Z'),
  ].toSorted(newestFirst)
  // Past the shared 123 milliseconds, b has 460 microseconds, a and c have 450 and d has none.
  // Within one moment the greater id comes first, so c precedes a.
  expect(sorted.map(({ id }) => id).join('')).toBe('bcad')
})

test.each<[CallOutcome | undefined, string]>([
  ['completed', 'callHistory.outgoingVideo'],
  ['declined', 'callHistory.declinedVideo'],
])('an outgoing video call that was %s is called %s', (outcome, key) =>
  expect(callHistoryLabelKey('outgoing', outcome, 'video')).toBe(key),
)

const recent = (ids: string, hasMore = false): CallHistoryPage<RecentCall> => ({
  items: ids.split(' ').map((id) => ({ ...call(id), conversationId: 'c' })),
  hasMore,
})

test('the call that ended while the list was loading is asked for again', async () => {
  const { asked, load } = answering([recent('a2'), recent('a1 a2')])
  const calls = createRecentCalls({
    service: { getRecentCalls: load, getMissedCallHistory: async () => page('') },
    conversationIds: () => [],
  })
  // Runs up to its request before it returns. The second refresh finds it busy, leaves a note and
  // ends at once, so it is `first` that waits for both answers.
  const first = calls.refresh()
  await calls.refresh()
  await first
  expect(calls.store.getState().items).toHaveLength(2)
  expect(asked).toHaveLength(2)
})

test('an older service is asked chat by chat, and nothing is lost or doubled between two pages', async () => {
  // The chats alternate by the minute: c has the even ids from a0 to a138, d the odd ones from a1
  // to a79. The 110 calls come in pages of 50, 50 and 10.
  const all = new Map([
    ['c', Array.from({ length: 70 }, (_, index) => call(`a${index * 2}`))],
    ['d', Array.from({ length: 40 }, (_, index) => call(`a${index * 2 + 1}`))],
  ])
  const calls = createRecentCalls({
    service: {
      // Null is what sends the list to the chats one by one.
      getRecentCalls: async () => null,
      async getMissedCallHistory(conversationId, cursor) {
        // Strictly older than the cursor, so the call that ended the last page isn't given twice.
        const rest = all.get(conversationId)!.filter((entry) => !cursor || newestFirst(cursor, entry) < 0)
        return { ...page(''), items: rest.slice(0, 50), hasMore: rest.length > 50 }
      },
    },
    // c is named twice on purpose: asked twice, it would double its calls.
    conversationIds: () => ['c', 'd', 'c'],
  })
  await calls.refresh()
  while (calls.store.getState().hasMore) await calls.loadMore()
  const expected = [...all.values()].flat().toSorted(newestFirst)
  expect(calls.store.getState().items.map(({ id }) => id)).toEqual(expected.map(({ id }) => id))
})
