/*
 * Pins down how a chat's messages and calls become the rows of its list. The helpers build bare
 * messages, photos and calls, and the tests feed them through a fresh row builder, whose memory of
 * earlier rows begins empty. Where two reads go through one builder, the rows are compared by
 * identity, since an unchanged row must stay the same object. Date labels and the choosing of rows
 * are tested directly, without a builder.
 */
import { expect, test } from 'vitest'

import type { CallHistoryEntry } from '../../../calls/history/entries.ts'
import type { Message } from '../../../messaging/index.ts'
import { callRowId, selectTimelineRow, type Span } from './calls.ts'
import { chatDateLabel } from './days.ts'
import { createRows } from './rows.ts'

/**
 * The time is day and clock, "14T23:58". Without an offset it is parsed as local time, so a day
 * boundary falls at the same place in every time zone.
 */
const text = (id: string, senderId: string, time: string, more: Partial<Message> = {}): Message => ({
  id,
  conversationId: 'c',
  senderId,
  plaintext: id,
  kind: 'text',
  // Local time, as the day chips count it.
  createdAt: new Date(`2026-10-${time}:00`).toISOString(),
  status: 'read',
  ...more,
})

/**
 * The album id is the same for all photos made here, so two albums can differ only by their lists
 * of items.
 */
const photo = (id: string, time: string, index: number, ids: string[], more: Partial<Message> = {}) =>
  text(id, 'boris', time, {
    kind: 'image',
    attachment: {
      id,
      kind: 'image',
      mimeType: 'image/jpeg',
      localUri: id,
      album: { id: 'album', index, items: ids.map((messageId) => ({ messageId, width: 4, height: 3 })) },
    },
    ...more,
  })

test('days get a chip, and what one person says hangs together within a day', () => {
  const rows = createRows()([
    text('a', 'anna', '14T23:58'),
    text('b', 'anna', '14T23:59'),
    text('c', 'anna', '15T00:01'),
    text('d', 'boris', '15T00:02'),
  ])
  // c is by anna too, but begins the 15th: so it doesn't continue b, and b doesn't go on.
  expect(rows.map(({ startsDay, continues, goesOn }) => [startsDay, continues, goesOn])).toEqual([
    [true, false, true],
    [false, true, false],
    [true, false, false],
    [false, false, false],
  ])
})

test('only rows that changed are new', () => {
  const rowsOf = createRows()
  // The same objects are handed in again below, because a message row is kept only if its message
  // is the identical object.
  const [a, b, c] = [
    text('a', 'anna', '14T10:00'),
    text('b', 'boris', '14T10:01'),
    text('c', 'boris', '14T10:02'),
  ]
  const before = rowsOf([a, b])
  const after = rowsOf([a, b, c])
  expect(after.map((row) => before.includes(row))).toEqual([true, false, false]) // b now goes on
  const read = rowsOf([a, b, { ...c, plaintext: 'changed' }])
  expect(read.map((row) => after.includes(row))).toEqual([true, true, false])
})

const ids = ['p1', 'p2', 'p3']
/**
 * Gives each row as its message's id and the ids its album shows, or undefined for a row without
 * an album.
 */
const albumOf = (messages: Message[]) =>
  createRows()(messages).map(({ message, album }) => [message.id, album?.map(({ id }) => id)])

// In the forged case p2 lists other items than p1, which gives it another key and a group of its
// own. x has no album itself, so it keeps its row though p2 names it.
test.each<[string, Message[], unknown]>([
  [
    'photos sent together share the row of the newest, in their own order',
    [photo('p2', '14T10:00', 1, ids), photo('p1', '14T10:01', 0, ids), photo('p3', '14T10:02', 2, ids)],
    [['p3', ids]],
  ],
  ['a photo that is not loaded keeps its place', [photo('p1', '14T10:00', 0, ids)], [['p1', ids]]],
  [
    'the last one left is a photo like any other',
    [photo('p1', '14T10:00', 0, ids, { unavailableAlbumIds: ['p2', 'p3'] })],
    [['p1', undefined]],
  ],
  [
    'a forged album takes nobody else’s row',
    [photo('p1', '14T10:00', 0, ids), photo('p2', '14T10:01', 1, ['p2', 'x']), text('x', 'anna', '14T10:02')],
    [
      ['p1', ids],
      ['p2', ['p2', 'x']],
      ['x', undefined],
    ],
  ],
])('%s', (_, messages, expected) => expect(albumOf(messages)).toEqual(expected))

test('a chip names the year only when it is another one', () => {
  // Months count from 0, so 9 is October.
  const now = new Date(2026, 9, 16)
  expect(chatDateLabel(new Date(2026, 9, 14).toISOString(), 'ru', now)).toBe('14 октября')
  expect(chatDateLabel(new Date(2025, 9, 14).toISOString(), 'en', now)).toBe('October 14, 2025')
})

const call = (id: string, time: string): CallHistoryEntry => ({
  id,
  createdAt: new Date(`2026-10-${time}:00`).toISOString(),
  mediaKind: 'audio',
  direction: 'incoming',
  outcome: 'missed',
})
const whole = { ready: true, hasEarlier: false, hasLater: false }

test.each<[string, Partial<Span>, string]>([
  ['at their time, also beyond the ends of the history', {}, 'w a x b y'],
  ['not before what is loaded while there is more', { hasEarlier: true }, 'a x b y'],
  ['nor after it', { hasLater: true }, 'w a x b'],
  ['and not before the messages', { ready: false }, 'a b'],
])('calls stand among the messages: %s', (_, span, expected) => {
  const messages = [text('a', 'anna', '14T10:00'), text('b', 'anna', '14T10:10')]
  // Newest first, as the builder expects calls; the messages run the other way.
  const calls = [call('y', '14T10:20'), call('x', '14T10:05'), call('w', '13T09:00')]
  const rows = createRows()(messages, calls, { ...whole, ...span })
  expect(rows.map(({ call: one, message }) => one?.id ?? message.id).join(' ')).toBe(expected)
})

test('a call begins a day, comes between what one person says, and stays the same row when it is read anew', () => {
  const rowsOf = createRows()
  const messages = [text('a', 'anna', '14T10:00'), text('b', 'anna', '14T10:10')]
  // Makes new objects at each read, so the rows can only be kept by comparing the calls' contents.
  const read = () => [call('y', '14T10:05'), call('x', '14T10:05'), call('w', '13T09:00')]
  const before = rowsOf(messages, read(), whole)
  // The rows are w, a, x, y, b. Calls of the same minute keep their order, and b doesn't continue
  // a because calls stand between them.
  expect(before.map(({ startsDay, continues }) => [startsDay, continues])).toEqual([
    [true, false],
    [true, false],
    [false, false],
    [false, false],
    [false, false],
  ])
  expect(rowsOf(messages, read(), whole).every((row, index) => row === before[index])).toBe(true)
})

const c = callRowId
test.each<[string, string[], string, boolean, string[]]>([
  ['a press lets go again', ['a', 'b'], 'a', false, ['b']],
  ['a long one only adds', ['a', 'b'], 'a', true, ['a', 'b']],
  ['a call drops the messages', ['a', 'b'], c('x'), true, [c('x')]],
  ['a message drops the calls', [c('x'), c('y')], 'a', false, ['a']],
])('choosing: %s', (_, chosen, id, onlyAdds, expected) =>
  expect([...selectTimelineRow(new Set(chosen), id, onlyAdds)]).toEqual(expected),
)

test('no more calls are chosen than can be deleted at once', () => {
  // Already at the limit, so one more call leaves the set as it is.
  const hundred = new Set(Array.from({ length: 100 }, (_, index) => c(`${index}`)))
  expect(selectTimelineRow(hundred, c('x')).size).toBe(100)
})
