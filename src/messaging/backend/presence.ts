/*
 * Asks the service for the presence of a chat's members and lets the answer through only after
 * checking its form. The reply comes in as unknown, and one malformed part rejects the whole of
 * it, so callers get either complete data or an error.
 */
import type { SupabaseClient } from '@supabase/supabase-js'

import { answer } from '../../service/requests.ts'
import { isRecord } from '../payloads/record.ts'
import { functions } from './names.ts'

const DEADLINE_MS = 4000

type MemberPresence = { userId: string; lastSeenAt: string | null; onlineUntil: string | null }
type ConversationPresence = { serverNow: number; members: MemberPresence[] }

/** Who of a chat is there, and what time it is at the service. */
export async function loadConversationPresence(
  client: SupabaseClient,
  conversationId: string,
): Promise<ConversationPresence> {
  const reply = await answer<unknown>(
    client.rpc(functions.presence, { target_conversation_id: conversationId }),
    DEADLINE_MS,
  )
  // NaN stands for a missing time as well as for an unreadable one, so a single check below covers
  // both.
  const serverNow = isRecord(reply) && typeof reply.serverNow === 'string' ? Date.parse(reply.serverNow) : NaN
  const members = isRecord(reply) && Array.isArray(reply.members) ? reply.members : null
  // An empty member list passes; a missing one gives undefined here and throws.
  if (Number.isNaN(serverNow) || !members?.every(isPresence)) throw new Error('Invalid presence')
  return { serverNow, members }
}

function isPresence(value: unknown): value is MemberPresence {
  if (!isRecord(value)) return false
  const isTime = (time: unknown) =>
    time === null || (typeof time === 'string' && !Number.isNaN(Date.parse(time)))
  return (
    typeof value.userId === 'string' &&
    /^[0-9a-f-]{36}$/.test(value.userId) &&
    isTime(value.lastSeenAt) &&
    isTime(value.onlineUntil)
  )
}
