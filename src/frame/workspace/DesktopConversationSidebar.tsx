/*
 * Shows the list of chats or the people search inside the sidebar, depending on the panel. The
 * search text and the choice of panel belong to the caller; only the state of the create sheet is
 * held here. Conversations are turned into entries with a preview and a searchable text, filtered
 * by the query, and handed to a list that draws just the rows near the view.
 */
import { Activity, useMemo, useState } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import type { Conversation } from '../../messaging/index.ts'
import type { DesktopPanel } from './chatFilter.ts'
import { ConversationRow } from './ConversationRow.tsx'
import { CreateSheet } from './CreateSheet.tsx'
import { DesktopWorkspaceNavigation } from './DesktopWorkspaceNavigation.tsx'
import { PeoplePanel } from './PeoplePanel.tsx'
import { previewText } from './previewText.ts'
import { SearchField } from './SearchField.tsx'
import { Sidebar, SidebarHeading, SidebarTop } from './Sidebar.tsx'
import { VirtualList } from './VirtualList.tsx'

/**
 * `VirtualList` places rows by this number alone: the row at index 10 starts at 690 px. It has to
 * match the height of `ConversationRow`, dividing line included, or rows overlap or leave gaps.
 */
const ROW_PX = 69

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
  // The chats are hidden rather than unmounted, while the people panel is mounted only when
  // chosen. Its key is the user's id, so another account starts with a fresh panel.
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

/**
 * Stays mounted while the people are shown, so the entries and the scroll position are still there
 * afterwards.
 */
function ChatsPanel({
  conversations,
  currentConversationId,
  currentUserId,
  onOpen,
  query,
  onQueryChange,
}: Omit<Props, 'panel' | 'onPanelChange'>) {
  const { t, language } = useTranslation()
  const [creating, setCreating] = useState(false)

  // Told apart from the search: a key press only compares texts that are already there.
  const entries = useMemo(
    () =>
      conversations.map((conversation) => {
        // Worked out once for both the search and the row, so what can be found is the same text
        // that is drawn. `t` is a dependency because it words the preview.
        const preview = previewText(conversation, t)
        return { conversation, preview, text: `${conversation.title} ${preview}`.toLowerCase() }
      }),
    [conversations, t],
  )
  // Both sides are in lower case and any part may match: "ann" finds "Hannah". The query isn't
  // trimmed, so spaces count. An empty one shows all entries, and the caller's order is kept
  // either way.
  const wanted = query.toLowerCase()
  const shown = wanted ? entries.filter(({ text }) => text.includes(wanted)) : entries

  return (
    <>
      <SidebarTop>
        <SidebarHeading title={t('tabs.chats')} onCreate={() => setCreating(true)} />
        <SearchField label={t('chats.search')} value={query} onChangeText={onQueryChange} />
      </SidebarTop>
      <DesktopWorkspaceNavigation sidebar />
      <VirtualList items={shown} keyOf={({ conversation }) => conversation.id} rowHeight={ROW_PX}>
        {({ conversation, preview }) => (
          <ConversationRow
            conversation={conversation}
            preview={preview}
            open={conversation.id === currentConversationId}
            currentUserId={currentUserId}
            locale={language}
            onOpen={onOpen}
          />
        )}
      </VirtualList>
      <CreateSheet visible={creating} onClose={() => setCreating(false)} />
    </>
  )
}
