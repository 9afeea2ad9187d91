// Tells the service what was read: whatever stands on screen for a moment while somebody looks at the window.
import type { MessengerActions } from '../../../messaging/index.ts'

const PAUSE_MS = 300
/** So long may new messages put it off. */
const PATIENCE_MS = 1000
const RETRY_MS = 5000
/** The service takes no more. */
const AT_ONCE = 100

export type Reading = ReturnType<typeof createReading>

export function createReading({
  conversationId,
  messenger,
  isLookedAt,
  now,
}: {
  conversationId: string
  messenger: Pick<MessengerActions, 'markConversationRead'>
  /** The chat is on screen, and somebody sits before it. */
  isLookedAt: () => boolean
  now: () => number
}) {
  const told = new Set<string>()
  let visible: readonly string[] = []
  let timer: ReturnType<typeof setTimeout> | undefined
  let isTelling = false
  let waitingSince = 0

  const untold = () => visible.filter((id) => !told.has(id))

  function plan(delay: number) {
    clearTimeout(timer)
    timer = untold().length ? setTimeout(() => void tell(), delay) : undefined
  }

  async function tell() {
    timer = undefined
    if (isTelling) return plan(PAUSE_MS)
    if (!isLookedAt()) return // looked at again, it starts anew
    const ids = untold().slice(0, AT_ONCE)
    isTelling = true
    try {
      await messenger.markConversationRead(conversationId, ids)
      for (const id of ids) told.add(id)
      plan(0)
    } catch {
      plan(RETRY_MS)
    } finally {
      isTelling = false
    }
  }

  return {
    /** The messages of others that are in view now. */
    inView(ids: readonly string[]) {
      visible = ids
      if (!timer) waitingSince = now()
      plan(Math.max(0, Math.min(PAUSE_MS, waitingSince + PATIENCE_MS - now())))
    },
    /** The window got the focus back. */
    lookedAtAgain: () => plan(0),
    stop() {
      clearTimeout(timer)
      timer = undefined
    },
  }
}
