// Reads messages from the service and opens them. What has expired it leaves out by itself, and by its own clock.
import type { SupabaseClient } from '@supabase/supabase-js'

import { answer, rowsOf } from '../../service/requests.ts'
import type { LocalCache } from '../cache/index.ts'
import type { Message, MessageStatus } from '../types.ts'
import { functions, columns, tables } from './names.ts'
import { openedMessage, unreadableMessage } from './openedMessage.ts'
import type { MessageHead, MessageRow } from './rows.ts'

/** Strictly after or before this message; without an id, after or before this time. */
export type Cursor = { createdAt: string; id?: string }

export type PageOptions = {
  limit?: number
  before?: Cursor
  after?: Cursor
  deadlineMs?: number
  lateMessage?: string
  /** False gives up at the first failure, for whoever has something else to show. */
  retries?: boolean
}

export type MessageLoading = ReturnType<typeof createMessageLoading>

const HEAD_DEADLINE_MS = 4000

export function createMessageLoading({
  client,
  keyOf,
  betterKeyOf,
  cache,
}: {
  client: SupabaseClient
  /** Null while this device has no key for the conversation. */
  keyOf: (conversationId: string) => Promise<Uint8Array | null>
  /** Asked when a message won't open: maybe the chat's key is another one by now. */
  betterKeyOf: (conversationId: string, tried: Uint8Array) => Promise<Uint8Array | null>
  cache: () => LocalCache | null
}) {
  const messages = () => client.from(tables.messages)

  /** Removes from this computer what was deleted while it was away: the page reaches there and doesn't name it. */
  async function forgetGone(local: LocalCache, held: Message[], rows: MessageRow[], isBeginning: boolean) {
    const live = new Set(rows.map((row) => row.id))
    const oldest = isBeginning ? '' : rows[0].created_at
    for (let part = held; part.length; part = await local.page(part[0].conversationId, part[0])) {
      for (const { id, createdAt, status, attachment } of part) {
        const isSent = status !== 'sending' && status !== 'failed'
        if (isSent && createdAt > oldest && !live.has(id)) await local.removeMessage(id, attachment)
      }
      if (part[0].createdAt <= oldest) return
    }
  }

  async function open(rows: MessageRow[], key: Uint8Array): Promise<Message[]> {
    const opened = rows.map((row) => openedMessage(row, key))
    const better = opened.includes(null) ? await betterKeyOf(rows[0].conversation_id, key) : null
    const messages = rows.map(
      (row, index) => opened[index] ?? (better && openedMessage(row, better)) ?? unreadableMessage(row),
    )
    return (
      (await cache()
        ?.withFiles(messages)
        .catch(() => null)) ?? messages
    )
  }

  return {
    /** One page, oldest first. */
    async loadEncryptedMessages(conversationId: string, options: PageOptions = {}): Promise<Message[]> {
      const { limit = 300, before, after, retries = true, deadlineMs, lateMessage } = options
      const key = await keyOf(conversationId)
      if (!key) throw new Error('conversation_key_unavailable')
      const local = cache()
      const read = local?.beginHistoryRead(conversationId)
      // Asked for before the service: what comes in meanwhile isn't there, and the page may not know it yet.
      const cursorHere = before && { createdAt: before.createdAt, id: before.id ?? '' }
      const held = after ? undefined : local?.page(conversationId, cursorHere, limit).catch(() => [])

      const ascending = !!after
      let query = messages()
        .select(columns.message)
        .eq('conversation_id', conversationId)
        .is('deleted_at', null)
        .order('created_at', { ascending })
        .order('id', { ascending })
        .limit(limit)
      if (!retries) query = query.retry(false)
      const cursor = after ?? before
      if (cursor) {
        query = query.or(beyond(cursor, after ? 'gt' : 'lt'))
        // says the same once more in the form that the database finds in its index
        query = after ? query.gte('created_at', cursor.createdAt) : query.lte('created_at', cursor.createdAt)
      }
      const rows = await answer<MessageRow[]>(query, deadlineMs, lateMessage)
      if (!ascending) rows.reverse()

      // Something was removed meanwhile: the tombstones then simply stay, and hide what they name.
      if (local && read) {
        const ids = rows.map((row) => row.id)
        await local.reconcileLiveMessageIds(read, ids).catch(() => {})
        if (held) await forgetGone(local, await held, rows, rows.length < limit).catch(() => {})
      }
      return open(rows, key)
    },

    async loadEncryptedMessageById(
      conversationId: string,
      id: string,
      deadlineMs?: number,
      lateMessage?: string,
    ): Promise<Message | null> {
      const key = await keyOf(conversationId)
      if (!key) return null
      const [row] = await answer<MessageRow[]>(
        messages()
          .select(columns.message)
          .eq('conversation_id', conversationId)
          .eq('id', id)
          .is('deleted_at', null),
        deadlineMs,
        lateMessage,
      )
      return row ? (await open([row], key))[0] : null
    },

    async loadEncryptedImageMessages(conversationId: string, ids: readonly string[]): Promise<Message[]> {
      if (!ids.length) return []
      const key = await keyOf(conversationId)
      if (!key) throw new Error('room_image_key_unavailable')
      const rows = await rowsOf<MessageRow>(ids, (slice) =>
        messages()
          .select(columns.message)
          .eq('conversation_id', conversationId)
          .eq('kind', 'image')
          .in('id', slice)
          .is('deleted_at', null),
      )
      return open(rows, key)
    },

    /** A row as it came over the feed; null while its key isn't here. */
    async decryptEncryptedRealtimeMessage(row: Partial<MessageRow>): Promise<Message | null> {
      if (!isWhole(row)) throw new Error('Realtime-сообщение содержит неполные данные')
      const key = await keyOf(row.conversation_id)
      return key && (await open([row], key))[0]
    },

    async loadConversationMessageHead(conversationId: string): Promise<MessageHead | null> {
      const [head] = await answer<MessageHead[]>(
        messages()
          .select('id,created_at,edited_at')
          .eq('conversation_id', conversationId)
          .is('deleted_at', null)
          .order('created_at', { ascending: false })
          .order('id', { ascending: false })
          .limit(1),
        HEAD_DEADLINE_MS,
      )
      return head ?? null
    },

    async loadOwnMessageDeliveryStates(ids: readonly string[], deadlineMs?: number, lateMessage?: string) {
      if (!ids.length) return new Map<string, MessageStatus>()
      const rows = await answer<{ message_id: string; status: MessageStatus }[]>(
        client.rpc(functions.deliveryStates, { target_message_ids: ids }),
        deadlineMs,
        lateMessage,
      )
      return new Map(rows.map((row) => [row.message_id, row.status]))
    },
  }
}

const isWhole = (row: Partial<MessageRow>): row is MessageRow =>
  !!(row.id && row.conversation_id && row.sender_id && row.ciphertext)

/** Rows strictly beyond the cursor. Its texts go into a filter, so they must be what they claim to be. */
function beyond({ createdAt, id }: Cursor, than: 'gt' | 'lt'): string {
  const isTime = /^[\dT:.+Z-]+$/.test(createdAt) && !Number.isNaN(Date.parse(createdAt))
  if (!isTime || (id !== undefined && !/^[0-9a-f-]{36}$/.test(id))) throw new Error('Invalid message cursor')
  const later = `created_at.${than}.${createdAt}`
  return id ? `${later},and(created_at.eq.${createdAt},id.${than}.${id})` : later
}
