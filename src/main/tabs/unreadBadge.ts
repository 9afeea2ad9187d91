type Unread = { unreadCount: number }
type CloudUnread = { unread?: number }

/** What the chats tab shows of all that is unread; undefined when there is nothing. */
export function unreadBadge(
  chats: readonly Unread[],
  cloudChats: readonly CloudUnread[],
): string | undefined {
  let sum = 0
  for (const { unreadCount } of chats) sum += Math.max(0, unreadCount)
  for (const { unread = 0 } of cloudChats) sum += Math.max(0, unread)
  if (!sum) return undefined
  return sum > 99 ? '99+' : String(sum)
}
