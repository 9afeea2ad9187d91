/*
 * Reads the reactions of many messages in slices, a few at a time, and groups them by message and
 * emoji. The readers share one queue of slices and one map, and a failed slice doesn't stop the
 * others.
 */
import type { SupabaseClient } from '@supabase/supabase-js'

import { answer } from '../../service/requests.ts'
import type { MessageReaction } from '../types.ts'
import { tables } from './names.ts'

const IDS_PER_READ = 150
const READS_AT_ONCE = 3

type ReactionRow = { message_id: string; user_id: string; emoji: string }

/** A message whose part of the answer failed is missing in the map: its reactions stay as they were. */
export async function loadEncryptedMessageReactions(
  client: SupabaseClient,
  ids: readonly string[],
): Promise<Map<string, MessageReaction[]>> {
  const found = new Map<string, MessageReaction[]>()
  const slices: (readonly string[])[] = []
  // 400 ids give slices of 150, 150 and 100.
  for (let start = 0; start < ids.length; start += IDS_PER_READ)
    slices.push(ids.slice(start, start + IDS_PER_READ))

  // Taking a slice is synchronous, so no two readers get the same one; each goes on until the
  // queue is empty.
  async function readNext(): Promise<void> {
    const slice = slices.shift()
    if (!slice) return
    const rows = await answer<ReactionRow[]>(
      client.from(tables.reactions).select('message_id,user_id,emoji').in('message_id', slice),
    ).catch(() => null)
    if (rows) {
      // Set before the rows are added, so a message without reactions gets an empty list, which
      // clears what was shown.
      for (const id of slice) found.set(id, [])
      for (const row of rows) addTo(found.get(row.message_id) ?? [], row)
    }
    return readNext()
  }
  await Promise.all(Array.from({ length: READS_AT_ONCE }, readNext))
  return found
}

function addTo(reactions: MessageReaction[], { emoji, user_id }: ReactionRow) {
  const same = reactions.find((reaction) => reaction.emoji === emoji)
  if (same) same.userIds.push(user_id)
  else reactions.push({ emoji, userIds: [user_id] })
}
