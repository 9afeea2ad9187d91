// Calls stand among the messages, at their time.
import { timeKey, type CallHistoryEntry } from '../../../calls/history/entries.ts'
import type { Message } from '../../../messaging/index.ts'

const MARK = 'call-history:'
/** The service hides no more at once. */
const MOST_CHOSEN = 100

export const callRowId = (callId: string) => MARK + callId
export const isCallRow = (rowId: string) => rowId.startsWith(MARK)
export const callIdOf = (rowId: string) => rowId.slice(MARK.length)

/** Chooses a row, or lets go of it. Calls and messages are never chosen together: nothing can be done with both. */
export function selectTimelineRow(chosen: ReadonlySet<string>, id: string, onlyAdds = false): Set<string> {
  const next = new Set([...chosen].filter((other) => isCallRow(other) === isCallRow(id)))
  if (next.has(id)) {
    if (!onlyAdds) next.delete(id)
  } else if (!isCallRow(id) || next.size < MOST_CHOSEN) next.add(id)
  return next
}

/** What is loaded of the chat's messages. */
export type Span = { ready: boolean; hasEarlier: boolean; hasLater: boolean }

/** Where a call would stand: before the first message that isn't older. Both lists begin with the oldest. */
export function placesOfCalls(
  messages: readonly Message[],
  calls: readonly CallHistoryEntry[],
  { ready, hasEarlier, hasLater }: Span,
): { call: CallHistoryEntry; at: number }[] {
  if (!ready) return []
  const times = calls.length ? messages.map(({ createdAt }) => timeKey(createdAt)) : []
  let at = 0
  return calls.flatMap((call) => {
    const time = timeKey(call.createdAt)
    while (at < times.length && times[at] < time) at += 1
    // Beyond what is loaded there may be messages in between.
    const isBefore = at === 0 && times[0] !== time
    const isAfter = at === times.length
    return (isBefore && hasEarlier) || (isAfter && hasLater) ? [] : [{ call, at }]
  })
}

/** What a call's row holds in place of a message. */
export const standIn = ({ id, createdAt }: CallHistoryEntry): Message => ({
  id: callRowId(id),
  conversationId: '',
  senderId: '',
  plaintext: '',
  kind: 'text',
  createdAt,
  status: 'delivered',
})
