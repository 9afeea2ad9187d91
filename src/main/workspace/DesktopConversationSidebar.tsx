import { callOutline } from 'ionicons/icons'
import { Activity } from 'react'
import { useCalls } from '../../calls/index.ts'
import { useCloud } from '../../cloud/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { type Conversation, useMessengerState } from '../../messaging/index.ts'
import type { DesktopPanel } from '../../page/layout/DesktopSidebarNavigation.tsx'
import { AI_PLATFORM_ENABLED, useRouter } from '../../page/navigation/index.ts'
import { Sidebar, SidebarHeading, SidebarTop } from '../../page/layout/Sidebar.tsx'
import { ChatList } from '../../people/chats/ChatList.tsx'
import { CreateButton } from '../../people/chats/CreateButton.tsx'
import { IconButton, SearchField } from '../../ui/index.ts'
import css from './DesktopConversationSidebar.module.css'
import { DesktopWorkspaceNavigation } from './navigation/DesktopWorkspaceNavigation.tsx'
import { PeoplePanel } from './PeoplePanel.tsx'

type Props = {
  panel: DesktopPanel
  onPanelChange: (panel: DesktopPanel) => void
  /** In the order in which they are shown. */
  conversations: readonly Conversation[]
  currentConversationId: string | undefined
  currentUserId: string
  /** Keep it the same between renders: every row in view takes it. */
  onOpen: (conversationId: string) => void
  query: string
  onQueryChange: (query: string) => void
}

/** The chats beside an open chat. */
export function DesktopConversationSidebar({ panel, onPanelChange, ...list }: Props) {
  return (
    <Sidebar panel={panel} onPanelChange={onPanelChange}>
      {/* Whoever comes back from the people finds the list where it was. */}
      <Activity mode={panel === 'people' ? 'hidden' : 'visible'}>
        <ChatsPanel {...list} />
      </Activity>
      {panel === 'people' && <PeoplePanel key={list.currentUserId} onOpen={list.onOpen} />}
    </Sidebar>
  )
}

function ChatsPanel({ query, onQueryChange, ...list }: Omit<Props, 'panel' | 'onPanelChange'>) {
  const { t } = useTranslation()
  const { chats: cloudChats } = useCloud()
  const loading = useMessengerState((state) => state.loading)
  // They stand above the chats, unless something else does; a search finds all in one list.
  const isOneList = AI_PLATFORM_ENABLED || !!query
  return (
    <>
      <SidebarTop>
        <SidebarHeading title={t('tabs.chats')}>
          <CallsButton />
          <CreateButton cloud={AI_PLATFORM_ENABLED} />
        </SidebarHeading>
        <SearchField label={t('chats.search')} value={query} onChangeText={onQueryChange} />
      </SidebarTop>
      {(AI_PLATFORM_ENABLED || !query) && <DesktopWorkspaceNavigation sidebar />}
      <ChatList
        {...list}
        cloudChats={isOneList ? cloudChats : undefined}
        query={query}
        nothing={!query && !loading && <p className={css.none}>{t('chats.empty')}</p>}
      />
    </>
  )
}

/** A wide window has no bar of tabs, and the calls no panel of their own. */
function CallsButton() {
  const { t } = useTranslation()
  const router = useRouter()
  return (
    useCalls().nativeCallsAvailable && (
      <IconButton
        icon={callOutline}
        label={t('navigation.calls')}
        className={css.calls}
        onPress={() => router.push('/calls')}
      />
    )
  )
}
