/*
 * Applies a changed auto-delete time to a chat, first in the local cache and then in its row and
 * loaded messages, with one expiry worked out for both.
 */
import type { Message } from '../../types.ts'
import { expiryAfter, type Chats } from '../chats.ts'
import type { Purge } from '../purge.ts'
import { isPending } from '../windows/merge.ts'

export type Retain = ReturnType<typeof createRetention>

/** Auto-delete: everything written before the change goes at the same moment, counted from the change. */
export function createRetention({ chats, purge }: { chats: Chats; purge: Purge }) {
  return async function retain(id: string, minutes: number | undefined, changedAt: string) {
    const expiresAt = expiryAfter(changedAt, minutes)
    // Times are compared as text, so both need the same format. A message from exactly changedAt
    // counts as older; pending ones never do.
    const isOlder = (message: Message) => !isPending(message) && message.createdAt <= changedAt
    await purge(async (cache) => {
      await cache.setRetention(id, expiresAt, changedAt)
      await cache.persist([], { [id]: chats.window(id).filter((message) => !isOlder(message)) })
    })
    const row = chats.conversation(id)
    // A chat updated after the change keeps the expiry of its newer last message.
    const lastMessageExpiresAt = row && row.updatedAt <= changedAt ? expiresAt : row?.lastMessageExpiresAt
    chats.changeConversation(id, {
      retentionMinutes: minutes,
      retentionChangedAt: changedAt,
      lastMessageExpiresAt,
    })
    chats.setWindow(
      id,
      chats.window(id).map((message) => (isOlder(message) ? { ...message, expiresAt } : message)),
    )
  }
}
