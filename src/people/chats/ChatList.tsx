import { useLayoutEffect, useMemo, useRef, type ReactNode } from 'react'
import { type CloudInboxChat, hrefOfCloudChat } from '../../cloud/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import type { Conversation } from '../../messaging/index.ts'
import { openBeside, useRouter } from '../../page/navigation/index.ts'
import { later } from '../../ui/later.tsx'
import { VirtualList } from '../../ui/list/VirtualList.tsx'
import css from './ChatList.module.css'
import { ConversationRow } from './ConversationRow.tsx'
import { entriesOf, holding } from './entries.ts'
import { useSteadyPresses } from './useSteadyPresses.ts'
import { useToday } from './useToday.ts'

const CloudInboxRow = later(async () => (await import('../../cloud/inbox/CloudInboxRow.tsx')).CloudInboxRow)

const ROW_PX = 69

type Props = {
  /** In the order in which they are shown. */
  conversations: readonly Conversation[]
  /** Bots and channels, which stand among them by their time. */
  cloudChats?: readonly CloudInboxChat[] | undefined
  /** Leaves those whose title or last message holds it. */
  query: string
  currentConversationId?: string | undefined
  currentUserId: string
  avatarSize?: number
  /** Keep both the same between renders: every row in view takes them. */
  onOpen: (conversationId: string) => void
  onLongPress?: (conversation: Conversation) => void
  /** Takes the list's place when it has no rows. */
  nothing?: ReactNode
}

export function ChatList({
  conversations,
  cloudChats,
  query,
  nothing,
  currentConversationId,
  ...row
}: Props) {
  const { t, language } = useTranslation()
  const router = useRouter()
  const today = useToday()

  // Told apart from the search: a key press only compares texts that are already there.
  const entries = useMemo(() => entriesOf(conversations, cloudChats, t), [conversations, cloudChats, t])
  const shown = useMemo(() => holding(entries, query), [entries, query])
  const keys = useMemo(() => shown.map(({ key }) => key), [shown])
  const steady = useSteadyPresses(keys, (key) => {
    const cloud = shown.find((entry) => entry.key === key)?.cloud
    if (cloud) openBeside(router, hrefOfCloudChat(cloud))
    else row.onOpen(key)
  })

  // What is found is read from its beginning.
  const list = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (query) list.current?.firstElementChild?.scrollTo({ top: 0 })
  }, [query])

  if (!shown.length && (nothing || query))
    return (
      nothing || (
        <p className={css.nothing} role="status">
          {t('chats.emptySearch')}
        </p>
      )
    )
  return (
    <div ref={list} className={css.list} {...steady}>
      <VirtualList
        items={shown}
        keyOf={({ key }) => key}
        rowHeight={ROW_PX}
        currentKey={currentConversationId}
      >
        {({ cloud, conversation, preview }, tabIndex) =>
          cloud ? (
            <CloudInboxRow chat={cloud} avatarSize={row.avatarSize} tabIndex={tabIndex} />
          ) : (
            <ConversationRow
              {...row}
              tabIndex={tabIndex}
              conversation={conversation}
              preview={preview}
              open={conversation.id === currentConversationId}
              locale={language}
              today={today}
            />
          )
        }
      </VirtualList>
    </div>
  )
}
