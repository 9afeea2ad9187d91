/*
 * Shows the search field, the encryption note and the list of chats, and lays the action sheets
 * over them. The query and the chosen chat live here: the field writes the query and the list
 * filters by it, while a long press stores a chat at its menu step and the sheets move that same
 * state on until it is closed. A plain press goes to the router through a short guard. Placeholder
 * rows replace the list during a load with nothing to show; once there are chats of either sort,
 * the list stays up while loading.
 */
import { chatbubblesOutline, lockClosedOutline } from 'ionicons/icons'
import { useCallback, useEffect, useRef, useState } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { useCloud } from '../../cloud/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { useMessengerState, type Conversation } from '../../messaging/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { Wordmark } from '../../ui/brand/Wordmark.tsx'
import { Icon, moveIntoList, SearchField } from '../../ui/index.ts'
import { later } from '../../ui/later.tsx'
import type { ChosenChat } from './ChatActions.tsx'
import { ChatList } from './ChatList.tsx'
import css from './ChatsScreen.module.css'
import { CreateButton } from './CreateButton.tsx'
import { LoadFailure } from './LoadFailure.tsx'

/**
 * The import of ChosenChat is type-only and leaves nothing at run time, so this import() is the
 * screen's one tie to the code of the sheets.
 */
const ChatActions = later(async () => (await import('./ChatActions.tsx')).ChatActions)

/** The chats of a narrow window, which has no room for one beside them. */
export function ChatsScreen({ conversations }: { conversations: readonly Conversation[] }) {
  const { t } = useTranslation()
  const userId = useAuth().user?.id ?? ''
  const loading = useMessengerState((state) => state.loading)
  const { enabled: hasChannels, chats: cloudChats } = useCloud()
  const [query, setQuery] = useState('')
  const [chosen, setChosen] = useState<ChosenChat>()
  const open = useOpenChat()
  // Keeps its identity between renders because it reaches memoized rows: a new function at each
  // typed letter would render all rows in view again.
  const choose = useCallback((chat: Conversation) => setChosen({ chat, step: 'menu' }), [])

  return (
    <div className={css.screen} onKeyDown={moveIntoList}>
      <header className={css.top}>
        <div className={css.heading}>
          <Wordmark />
          <CreateButton cloud />
        </div>
        <SearchField label={t('chats.search')} value={query} onChangeText={setQuery} />
        <p className={css.encrypted}>
          <Icon icon={lockClosedOutline} size={13} />
          <span className={css.cut}>
            {/* What bots and channels say isn't. */}
            {hasChannels ? 'Личные чаты и группы зашифрованы' : t('chats.encrypted')}
          </span>
          <b>{t('common.protected')}</b>
        </p>
        <LoadFailure />
      </header>
      {loading && !conversations.length && !cloudChats.length ? (
        <Skeleton />
      ) : (
        <ChatList
          conversations={conversations}
          cloudChats={cloudChats}
          query={query}
          currentUserId={userId}
          avatarSize={54}
          onOpen={open}
          onLongPress={choose}
          nothing={<NoChats searching={!!query} />}
        />
      )}
      <ChatActions chosen={chosen} onChange={setChosen} />
    </div>
  )
}

/**
 * Presses at 0, 200 and 600 ms open two chats: the first starts the guard, the second is dropped
 * without prolonging it, and the third comes after its end at 550.
 */
const GUARD_MS = 550

/** A burst of presses opens one chat, not a pile of them. */
function useOpenChat() {
  const router = useRouter()
  const guard = useRef<ReturnType<typeof setTimeout>>(undefined)
  // Setting the ref back is what lets the next press through: clearTimeout leaves the old timer's
  // id in the ref, and that id is what a press tests.
  const letGo = useCallback(() => {
    clearTimeout(guard.current)
    guard.current = undefined
  }, [])
  // Hands over letGo itself as the cleanup, so no timer outlives the screen.
  useEffect(() => letGo, [letGo])

  return useCallback(
    (id: string) => {
      if (guard.current) return
      guard.current = setTimeout(letGo, GUARD_MS)
      router.push('/chat/[id]', { id })
    },
    [letGo, router],
  )
}

function NoChats({ searching }: { searching: boolean }) {
  const { t } = useTranslation()
  return (
    <div className={css.nothing}>
      <Icon icon={chatbubblesOutline} size={44} />
      <b>{t(searching ? 'chats.emptySearch' : 'chats.empty')}</b>
      <p>{searching ? t('chats.search') : 'Создайте группу и добавьте участников по их идентификаторам.'}</p>
      {!searching && <CreateButton cloud labelled />}
    </div>
  )
}

/**
 * The two remainders vary the widths so that the rows don't look stamped: row 1 gets 36% and 57%,
 * row 2 gets 48% and 72%, row 4 gets 36% and 72%.
 */
const Skeleton = () => (
  <ul className={css.skeleton} role="status" aria-label="Загрузка чатов">
    {Array.from({ length: 6 }, (_, row) => (
      <li key={row}>
        <span />
        <i style={{ width: row % 3 === 1 ? '36%' : '48%' }} />
        <i style={{ width: row % 2 ? '57%' : '72%' }} />
      </li>
    ))}
  </ul>
)
