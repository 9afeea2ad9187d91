/*
 * Lays out an open chat and, in a wide window, the list beside it. The route holds the state: its
 * path, `id`, `panel` and `filter` decide what is shown, and opening a chat or a panel goes
 * through the router. Just the search text is kept here. Each chat with people that gets opened is
 * also remembered, for `desktopLandingChat` to return to.
 */
import { Activity, useCallback, useEffect, useMemo, useState, type ReactNode } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { useMessengerState } from '../../messaging/index.ts'
import { AI_PLATFORM_ENABLED, usePath, useRouter, useScreenParams } from '../../page/navigation/index.ts'
import { usePreferences } from '../../page/preferences/index.ts'
import { ChatWallpaper } from '../../ui/brand/ChatWallpaper.tsx'
import { useWideWindow } from '../../ui/index.ts'
import {
  desktopChatFilter,
  desktopPanel,
  matchesDesktopChatFilter,
  rememberDesktopChat,
} from './chatFilter.ts'
import { DesktopConversationSidebar } from './DesktopConversationSidebar.tsx'
import css from './DesktopWorkspace.module.css'
import { ProfilePanel } from './ProfilePanel.tsx'
import { useShowPanel } from './useShowPanel.ts'

/**
 * Around an open chat, be it with people, a bot or a channel. A wide window shows the wallpaper and the list of all
 * chats, which stays as it is while one goes from chat to chat.
 */
export function DesktopWorkspace({ children }: { children?: ReactNode }) {
  const wide = useWideWindow()
  const { theme } = usePreferences()
  const isWithPeople = usePath().startsWith('/chat/')
  const { id, panel } = useScreenParams()
  // A narrow window ignores `panel`, so a route that still says `profile` shows the chat there.
  const showsProfile = wide && desktopPanel(panel) === 'profile'
  const userId = useAuth().user?.id ?? ''

  useEffect(() => {
    // The `id` of a bot or a channel isn't remembered, as landing looks among the conversations
    // alone.
    if (userId && id && isWithPeople) rememberDesktopChat(userId, id)
  }, [userId, id, isWithPeople])

  // `wide && …` leaves `false` in its place, so the section keeps its position among the children.
  // A window that becomes narrow thus doesn't remount the chat and lose its state.
  return (
    <div className={css.window}>
      {wide && isWithPeople && !showsProfile && <ChatWallpaper dark={theme === 'dark'} desktopTint />}
      {wide && <AllChats />}
      <section className={css.room} data-testid={showsProfile ? 'desktop-profile-pane' : undefined}>
        {/* A look at the profile leaves the chat as it is. */}
        <Activity mode={showsProfile ? 'hidden' : 'visible'}>{children}</Activity>
        {showsProfile && <ProfilePanel />}
      </section>
    </div>
  )
}

/**
 * Gathers what the sidebar needs from the route, the account and the messenger. The search text
 * lives here, so it outlasts going from chat to chat, but not a window that turns narrow.
 */
function AllChats() {
  const router = useRouter()
  const showPanel = useShowPanel()
  const params = useScreenParams()
  // Outside `/chat/` the `id` belongs to something else and must not mark a row as current.
  const conversationId = usePath().startsWith('/chat/') ? params.id : undefined
  const userId = useAuth().user?.id ?? ''
  const all = useMessengerState((state) => state.conversations)
  const [query, setQuery] = useState('')
  const filter = AI_PLATFORM_ENABLED ? desktopChatFilter(params.filter) : 'all'

  const conversations = useMemo(
    () =>
      all.filter((chat) => (AI_PLATFORM_ENABLED || !chat.aiRoom) && matchesDesktopChatFilter(chat, filter)),
    [all, filter],
  )

  // Changes only with the filter or the router, since every row in view takes it. The filter is
  // carried along, so the list stays narrowed as before.
  const open = useCallback(
    (id: string) => router.replace('/chat/[id]', { id, filter, panel: 'chats' }),
    [filter, router],
  )

  return (
    <DesktopConversationSidebar
      panel={desktopPanel(params.panel)}
      onPanelChange={showPanel}
      conversations={conversations}
      currentConversationId={conversationId}
      currentUserId={userId}
      onOpen={open}
      query={query}
      onQueryChange={setQuery}
    />
  )
}
