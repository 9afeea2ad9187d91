import type { Conversation } from '../../messaging/index.ts'
import type { DesktopPanel } from '../../page/layout/DesktopSidebarNavigation.tsx'

type DesktopChatFilter = 'all' | 'people' | 'groups' | 'ai'

/** From the `filter` parameter of a route. */
export const desktopChatFilter = (value: string | undefined): DesktopChatFilter =>
  value === 'people' || value === 'groups' || value === 'ai' ? value : 'all'

/** From the `panel` parameter of a route. */
export const desktopPanel = (value: string | undefined): DesktopPanel =>
  value === 'people' || value === 'profile' ? value : 'chats'

export function matchesDesktopChatFilter(
  { type, aiRoom }: Pick<Conversation, 'type' | 'aiRoom'>,
  filter: DesktopChatFilter,
): boolean {
  if (filter === 'people') return type === 'direct'
  if (filter === 'groups') return type === 'group' && !aiRoom
  if (filter === 'ai') return !!aiRoom
  return true
}

// For as long as the page lives: whoever comes back to the chats finds the one they left.
let remembered: { actorId: string; conversationId: string } | undefined

export function rememberDesktopChat(actorId: string, conversationId: string) {
  remembered = { actorId, conversationId }
}

/** The chat that a wide window opens by itself. */
export function desktopLandingChat<Chat extends Pick<Conversation, 'id' | 'type' | 'aiRoom'>>(
  conversations: readonly Chat[],
  actorId: string,
  filter: DesktopChatFilter,
): Chat | undefined {
  const matching = conversations.filter((chat) => matchesDesktopChatFilter(chat, filter))
  const last = remembered?.actorId === actorId ? remembered.conversationId : undefined
  return matching.find((chat) => chat.id === last) ?? matching[0]
}
