// A call that is over, as one of its people sees it.
import type { TextKey } from '../../i18n/index.ts'
import type { CallMediaKind } from '../types.ts'

export type CallDirection = 'incoming' | 'outgoing'
export type CallOutcome = 'missed' | 'completed' | 'cancelled' | 'declined' | 'failed' | 'unanswered'

export type CallHistoryEntry = {
  id: string
  createdAt: string
  mediaKind: CallMediaKind
  direction: CallDirection
  outcome: CallOutcome
}
export type RecentCall = CallHistoryEntry & { conversationId: string }

/** Where the next page begins: after this one. */
export type CallCursor = Pick<CallHistoryEntry, 'id' | 'createdAt'>

const FRACTION = /\.\d{3}(\d{1,3})\d*(?:Z|[+-]\d\d:\d\d)$/

/** In microseconds, as exact as the service tells it: a date of the browser's own would put two calls into one moment. */
export const timeKey = (time: string) =>
  Date.parse(time) * 1000 + Number((FRACTION.exec(time)?.[1] ?? '').padEnd(3, '0'))

export const newestFirst = (a: CallCursor, b: CallCursor) =>
  timeKey(b.createdAt) - timeKey(a.createdAt) || (a.id < b.id ? 1 : a.id > b.id ? -1 : 0)

/** Whether a chat that keeps its messages for so long still keeps this. */
export const isKept = (
  { createdAt }: Pick<CallHistoryEntry, 'createdAt'>,
  minutes: number | null | undefined,
  now: number,
) => !minutes || Date.parse(createdAt) + minutes * 60_000 > now

export function callHistoryLabelKey(
  direction: CallDirection = 'incoming',
  outcome: CallOutcome = 'missed',
  mediaKind: CallMediaKind = 'audio',
): TextKey {
  const word = outcome === 'completed' ? direction : outcome
  return `callHistory.${word}${mediaKind === 'video' ? 'Video' : ''}`
}

/** Drawn in red: somebody may want to call back. */
export const isAlarming = ({ outcome }: Pick<CallHistoryEntry, 'outcome'>) =>
  outcome === 'missed' || outcome === 'failed'
