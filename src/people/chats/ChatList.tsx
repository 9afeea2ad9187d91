import { useLayoutEffect, useMemo, useRef, type ReactNode } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { localizedMessageText, withoutCapitals, type Conversation } from '../../messaging/index.ts'
import { VirtualList } from '../../ui/list/VirtualList.tsx'
import css from './ChatList.module.css'
import { ConversationRow } from './ConversationRow.tsx'
import { useSteadyPresses } from './useSteadyPresses.ts'

const ROW_PX = 69

type Props = {
  /** In the order in which they are shown. */
  conversations: readonly Conversation[]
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

export function ChatList({ conversations, query, nothing, currentConversationId, ...row }: Props) {
  const { t, language } = useTranslation()

  // Told apart from the search: a key press only compares texts that are already there.
  const entries = useMemo(
    () =>
      conversations.map((conversation) => {
        const { lastMessageKind, lastMessage } = conversation
        const preview = localizedMessageText(lastMessageKind, lastMessage, t)
        return { conversation, preview, text: withoutCapitals(`${conversation.title} ${preview}`) }
      }),
    [conversations, t],
  )
  const wanted = withoutCapitals(query)
  const shown = useMemo(
    () => (wanted ? entries.filter(({ text }) => text.includes(wanted)) : entries),
    [entries, wanted],
  )
  const ids = useMemo(() => shown.map(({ conversation }) => conversation.id), [shown])
  const steady = useSteadyPresses(ids, row.onOpen)

  // What is found is read from its beginning.
  const list = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    if (wanted) list.current?.firstElementChild?.scrollTo({ top: 0 })
  }, [wanted])

  if (!shown.length && (nothing || wanted))
    return (
      nothing ?? (
        <p className={css.nothing} role="status">
          {t('chats.emptySearch')}
        </p>
      )
    )
  return (
    <div ref={list} className={css.list} {...steady}>
      <VirtualList
        items={shown}
        keyOf={({ conversation }) => conversation.id}
        rowHeight={ROW_PX}
        currentKey={currentConversationId}
      >
        {({ conversation, preview }, tabIndex) => (
          <ConversationRow
            {...row}
            tabIndex={tabIndex}
            conversation={conversation}
            preview={preview}
            open={conversation.id === currentConversationId}
            locale={language}
          />
        )}
      </VirtualList>
    </div>
  )
}
