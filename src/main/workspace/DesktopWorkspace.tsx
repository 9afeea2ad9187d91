import { Activity, useCallback, useEffect, useMemo, useState, type ReactNode } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { useMessengerState } from '../../messaging/index.ts'
import { AI_PLATFORM_ENABLED, useRouter, useScreenParams } from '../../page/navigation/index.ts'
import { usePreferences } from '../../page/preferences/index.ts'
import { ChatWallpaper } from '../../ui/brand/ChatWallpaper.tsx'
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

type Props = {
  /** None while a bot or a channel is open. */
  conversationId?: string
  /** The open chat. */
  children: ReactNode
}

/** What a wide window shows around an open chat: the wallpaper and the sidebar with all chats. */
export function DesktopWorkspace({ conversationId, children }: Props) {
  const router = useRouter()
  const showPanel = useShowPanel()
  const params = useScreenParams()
  const { theme } = usePreferences()
  const userId = useAuth().user?.id ?? ''
  const all = useMessengerState((state) => state.conversations)
  const [query, setQuery] = useState('')
  const panel = desktopPanel(params.panel)
  const filter = AI_PLATFORM_ENABLED ? desktopChatFilter(params.filter) : 'all'

  const conversations = useMemo(
    () =>
      all.filter((chat) => (AI_PLATFORM_ENABLED || !chat.aiRoom) && matchesDesktopChatFilter(chat, filter)),
    [all, filter],
  )

  useEffect(() => {
    if (userId && conversationId) rememberDesktopChat(userId, conversationId)
  }, [userId, conversationId])

  const open = useCallback(
    (id: string) => {
      const params = { id, filter, panel: 'chats' }
      // It may lie below a bot or a channel, with its draft.
      if (conversationId || !router.backTo('/chat/[id]', params)) router.replace('/chat/[id]', params)
    },
    [conversationId, filter, router],
  )

  return (
    <div className={css.window}>
      {conversationId && panel !== 'profile' && <ChatWallpaper dark={theme === 'dark'} desktopTint />}
      <DesktopConversationSidebar
        panel={panel}
        onPanelChange={showPanel}
        conversations={conversations}
        currentConversationId={conversationId}
        currentUserId={userId}
        onOpen={open}
        query={query}
        onQueryChange={setQuery}
      />
      <section className={css.room}>
        {/* A look at the profile leaves the chat as it is. */}
        <Activity mode={panel === 'profile' ? 'hidden' : 'visible'}>{children}</Activity>
        {panel === 'profile' && <ProfilePanel />}
      </section>
    </div>
  )
}
