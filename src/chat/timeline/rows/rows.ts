// Turns a chat's window into the rows of its list. A row that shows the same as before keeps its object: only what
// changed is drawn again.
import type { CallHistoryEntry } from '../../../calls/history/entries.ts'
import type { Message } from '../../../messaging/index.ts'
import { albumKey, groupImageAlbums, type AlbumItem } from './albums.ts'
import { placesOfCalls, standIn, type Span } from './calls.ts'
import { dayOf } from './days.ts'

export type TimelineRow = {
  key: string
  message: Message
  /** Photos sent together, in their order. */
  album?: readonly AlbumItem[]
  /** Then the message only stands in for it. */
  call?: CallHistoryEntry
  /** Stands under the chip with its date. */
  startsDay: boolean
  /** The message above is by the same person. */
  continues: boolean
  /** So is the one below. */
  goesOn: boolean
}

/** A photo may stand in the row of its album. */
export const rowHolds = ({ message, album }: TimelineRow, id: string | null | undefined): boolean =>
  message.id === id || !!album?.some((item) => item.id === id)

const WHOLE: Span = { ready: true, hasEarlier: false, hasLater: false }
const NO_CALLS: readonly CallHistoryEntry[] = []

export function createRows() {
  let known = new Map<string, TimelineRow>()

  /** Oldest first, as the messages are; the calls begin with the newest. */
  return function rowsOf(
    messages: readonly Message[],
    calls = NO_CALLS,
    span = WHOLE,
  ): readonly TimelineRow[] {
    // An album stands where its newest photo does.
    const said = messages.filter(({ agentActivity }) => !agentActivity) // who is at work stands above the composer
    const { rows: newestFirst, groups } = groupImageAlbums(said.toReversed())
    const shown = newestFirst.toReversed()
    const callOf = new Map<Message, CallHistoryEntry>()
    // From the end, so that the places before stay true.
    for (const { call, at } of placesOfCalls(shown, calls.toReversed(), span).toReversed()) {
      const message = standIn(call)
      callOf.set(message, call)
      shown.splice(at, 0, message)
    }
    const days = shown.map(dayOf)
    const starts = days.map((day, index) => day !== days[index - 1])
    const follows = (index: number) =>
      index > 0 && index < shown.length && !starts[index] && sameSpeaker(shown[index - 1], shown[index])

    const next = new Map<string, TimelineRow>()
    for (const [index, message] of shown.entries()) {
      const album = groups.get(message.id)
      const row: TimelineRow = {
        key: album ? albumKey(message) : message.id,
        message,
        album,
        call: callOf.get(message),
        startsDay: starts[index],
        continues: follows(index),
        goesOn: follows(index + 1),
      }
      const before = known.get(row.key)
      next.set(row.key, before && sameRow(before, row) ? before : row)
    }
    known = next
    return [...next.values()]
  }
}

/** Nobody says a call. */
const sameSpeaker = (a: Message, b: Message) =>
  !!a.senderId && a.senderId === b.senderId && a.agent?.id === b.agent?.id

function sameRow(a: TimelineRow, b: TimelineRow) {
  return (
    (a.message === b.message || sameCall(a.call, b.call)) &&
    a.startsDay === b.startsDay &&
    a.continues === b.continues &&
    a.goesOn === b.goesOn &&
    a.album?.length === b.album?.length &&
    (a.album ?? []).every((item, index) => sameItem(item, b.album?.[index]))
  )
}

/** Read anew every few seconds. */
const sameCall = (a: CallHistoryEntry | undefined, b: CallHistoryEntry | undefined) =>
  !!a && a.id === b?.id && a.outcome === b.outcome && a.createdAt === b.createdAt

/** Placeholders are made anew each time. */
const sameItem = (a: AlbumItem, b: AlbumItem | undefined) =>
  a === b || (!!a.albumPlaceholder && !!b?.albumPlaceholder && a.id === b.id)
