import type { Message } from '../../../messaging/index.ts'

/** A page that was closed in the middle leaves its row behind. */
export const LONGEST_MS = 150_000

/**
 * The message that says agents are at work, as long as that is true. `isRunning`: a request of this page is under way.
 */
export function thinkingMessage(
  messages: readonly Message[],
  { isRunning, now }: { isRunning: boolean; now: number },
): Message | undefined {
  const last = messages.findLastIndex(({ agentActivity }) => agentActivity === 'thinking')
  if (last < 0) return undefined
  const message = messages[last]
  if (isRunning) return message
  const since = Date.parse(message.createdAt)
  const isAnswered = messages.some(
    ({ agent, agentActivity, createdAt }) => agent && !agentActivity && Date.parse(createdAt) >= since,
  )
  return isAnswered || !(Math.abs(now - since) < LONGEST_MS) ? undefined : message
}
