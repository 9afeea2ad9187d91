// Loads further parts of the history as the reader comes near the end of what is loaded.
import type { MessengerActions } from '../../../messaging/index.ts'

const PAUSE_MS = 1500

export function createPaging({
  conversationId,
  messenger,
  loadEarlierCalls,
}: {
  conversationId: string
  messenger: Pick<MessengerActions, 'loadEarlierConversationMessages' | 'loadLaterConversationMessages'>
  loadEarlierCalls: () => void
}) {
  /** One page at a time. True after a failure and a pause: whoever still stands there should ask again. */
  function createGate(load: (conversationId: string) => Promise<void>) {
    let isBusy = false
    return async (): Promise<boolean> => {
      if (isBusy) return false
      isBusy = true
      try {
        await load(conversationId)
        return false
      } catch {
        await new Promise((resolve) => setTimeout(resolve, PAUSE_MS))
        return true
      } finally {
        isBusy = false
      }
    }
  }
  return {
    nearOldest: createGate((id) => {
      loadEarlierCalls()
      return messenger.loadEarlierConversationMessages(id)
    }),
    nearNewest: createGate(messenger.loadLaterConversationMessages),
  }
}
