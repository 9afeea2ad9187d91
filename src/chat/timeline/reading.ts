// Tells the service what was read: whatever stands on screen for a moment while somebody looks at the window.
import type { MessengerActions } from '../../messaging/index.ts'

const PAUSE_MS = 300
const RETRY_MS = 5000

export type Reading = ReturnType<typeof createReading>

export function createReading({
  conversationId,
  messenger,
  isLookedAt,
}: {
  conversationId: string
  messenger: Pick<MessengerActions, 'markConversationRead'>
  /** The chat is on screen, and somebody sits before it. */
  isLookedAt: () => boolean
}) {
  const told = new Set<string>()
  let visible: readonly string[] = []
  let timer: ReturnType<typeof setTimeout> | undefined
  let isTelling = false

  const untold = () => visible.filter((id) => !told.has(id))

  function plan(delay: number) {
    clearTimeout(timer)
    timer = untold().length ? setTimeout(() => void tell(), delay) : undefined
  }

  async function tell() {
    if (isTelling) return plan(PAUSE_MS)
    if (!isLookedAt()) return // looked at again, it starts anew
    const ids = untold()
    isTelling = true
    try {
      await messenger.markConversationRead(conversationId, ids)
      for (const id of ids) told.add(id)
    } catch {
      // the next attempt includes these
    } finally {
      isTelling = false
    }
    plan(RETRY_MS)
  }

  return {
    /** The messages of others that are in view now. */
    inView(ids: readonly string[]) {
      visible = ids
      plan(PAUSE_MS)
    },
    /** The window got the focus back. */
    lookedAtAgain: () => plan(0),
    stop: () => clearTimeout(timer),
  }
}
