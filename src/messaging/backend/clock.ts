import type { SupabaseClient } from '@supabase/supabase-js'

import { loadConversationPresence } from './presence.ts'

/** The service's time: auto-delete goes by it, and the clock of this computer may be hours away. */
export function createServiceClock({ now }: { now: () => number }) {
  let offset = 0
  return {
    now: () => now() + offset,
    /** Asks in a chat of one's own. Until then this computer's clock has to do. */
    async adjust(client: SupabaseClient, conversationId: string) {
      const { serverNow } = await loadConversationPresence(client, conversationId)
      offset = serverNow - now()
    },
  }
}
