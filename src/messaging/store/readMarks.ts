// Tells the service which messages were seen, and keeps the count of unread ones honest meanwhile.
import type { Notices } from '../environment.ts'
import type { Chats } from './chats.ts'
import type { Holds } from './holds.ts'
import type { ListRefresh } from './list/refresh.ts'
import { isPending } from './windows/merge.ts'

export function createReadMarks({
  chats,
  holds,
  list,
  markRead,
  notices,
  userId,
}: {
  chats: Chats
  holds: Holds
  list: ListRefresh
  /** Gives what is still unread there. */
  markRead: (conversationId: string, messageIds: readonly string[]) => Promise<number>
  notices: Notices
  userId: string
}) {
  return {
    async markConversationRead(conversationId: string, messageIds: readonly string[]) {
      if (!notices.isConversationOpen(conversationId)) return
      const seen = new Set(messageIds)
      const ids = chats
        .window(conversationId)
        .filter((message) => seen.has(message.id) && message.senderId !== userId && !isPending(message))
        .map(({ id }) => id)
      if (!ids.length) return
      const matter = chats.matterOf(conversationId)
      const revision = holds.touchUnread(conversationId)
      const unreadCount = await markRead(conversationId, ids)
      if (!matter.current) return
      // Something arrived or was read meanwhile: only the service can still count.
      if (holds.unreadRevision(conversationId) !== revision) return list.scheduleConversationListRefresh()
      holds.touchUnread(conversationId)
      chats.changeConversation(conversationId, { unreadCount })
      if (!unreadCount && notices.isConversationOpen(conversationId)) notices.dismiss(conversationId)
    },
  }
}
