// A chat's window stays short however far one scrolls: it is cut around what stands on screen. What waits to be
// sent stays in it.
import type { Message } from '../../types.ts'
import { isPending } from './merge.ts'

const LENGTH = 600
/** How much stays above the first visible message. */
const ABOVE = 150

export type Viewport = { conversationId: string; messageIds: ReadonlySet<string> }
type HistoryWindow = { messages: readonly Message[]; hasEarlier: boolean; hasLater: boolean }

export function boundedHistoryWindow(
  conversationId: string,
  messages: readonly Message[],
  viewport: Viewport | null,
  length = LENGTH,
): HistoryWindow {
  const sent = messages.filter((message) => !isPending(message))
  if (sent.length <= length) return { messages, hasEarlier: false, hasLater: false }
  const visible = viewport?.conversationId === conversationId ? viewport.messageIds : null
  const first = visible ? sent.findIndex(({ id }) => visible.has(id)) : -1
  const end = sent.length - length
  const start = first < 0 ? end : Math.max(0, Math.min(end, first - ABOVE))
  return {
    messages: [...sent.slice(start, start + length), ...messages.filter(isPending)],
    hasEarlier: start > 0,
    hasLater: start < end,
  }
}
