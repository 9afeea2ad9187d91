// Loads further parts of the history as the reader comes near the end of what is loaded.
import type { MessengerActions } from '../../../messaging/index.ts'

const RETRY_MS = 1500

export function createPaging({
  conversationId,
  messenger,
  now,
}: {
  conversationId: string
  messenger: Pick<MessengerActions, 'loadEarlierConversationMessages' | 'loadLaterConversationMessages'>
  now: () => number
}) {
  /** One page at a time; a failure is followed by a pause. */
  function createGate(load: (conversationId: string) => Promise<void>) {
    let loading = false
    let closedUntil = 0
    return async () => {
      if (loading || now() < closedUntil) return
      loading = true
      try {
        await load(conversationId)
      } catch {
        closedUntil = now() + RETRY_MS
      } finally {
        loading = false
      }
    }
  }
  return {
    nearOldest: createGate(messenger.loadEarlierConversationMessages),
    nearNewest: createGate(messenger.loadLaterConversationMessages),
  }
}
