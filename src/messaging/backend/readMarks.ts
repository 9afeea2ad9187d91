/*
 * Reports messages as read and checks the unread count that comes back before anyone relies on it.
 */
import type { SupabaseClient } from '@supabase/supabase-js'

import { answer } from '../../service/requests.ts'
import { functions } from './names.ts'

/** Gives what is still unread there. */
export async function markEncryptedConversationRead(
  client: SupabaseClient,
  conversationId: string,
  messageIds: readonly string[],
): Promise<number> {
  // Repeated ids go first, so they take no places among the hundred.
  const ids = [...new Set(messageIds)].slice(0, 100)
  const parameters = { target_conversation_id: conversationId, target_message_ids: ids }
  const reply = await answer<unknown>(
    client.rpc(functions.markRead, parameters),
    6000,
    'read_receipt_timeout',
  )
  // The count may come as text: '12' becomes 12, while '-1' stays text and is refused below.
  const count = typeof reply === 'string' && /^\d+$/.test(reply) ? Number(reply) : reply
  if (typeof count !== 'number' || !Number.isSafeInteger(count) || count < 0) {
    throw new Error('invalid_unread_count')
  }
  return count
}
