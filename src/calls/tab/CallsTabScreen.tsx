/*
 * Joins two sources into one list: the calls from `useRecentCalls` and the chats of the messenger
 * state. A call becomes a row when its chat is known and the chat's retention still covers it, so
 * there can be fewer rows than loaded calls. What stands below the header follows from the rows
 * together with loading and error: list, spinner, empty hint or retry. Pressing a row's call
 * button goes through `useCallBack`, which starts one call at a time and blocks the buttons of all
 * rows meanwhile.
 */
import { callOutline, chevronBack, personAddOutline } from 'ionicons/icons'
import { useEffect, useRef, useState } from 'react'

import { useAuth } from '../../accounts/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { useMessengerState, type Conversation } from '../../messaging/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import {
  Button,
  Icon,
  IconButton,
  moveIntoList,
  Spinner,
  useAppAlert,
  useWideWindow,
} from '../../ui/index.ts'
import { useCalls } from '../CallProvider.tsx'
import { isKept, type RecentCall } from '../history/entries.ts'
import { CallRow } from './CallRow.tsx'
import css from './CallsTabScreen.module.css'
import { useRecentCalls } from './useRecentCalls.ts'

/** The calls of all chats, to look up and to call back. */
export function CallsTabScreen() {
  // Another account gives another key, so React builds the content anew and no calls or flags of
  // the former user stay behind.
  const { user } = useAuth()
  return <CallsTabContent key={user?.id} />
}

function CallsTabContent() {
  const { t } = useTranslation()
  const router = useRouter()
  const wide = useWideWindow()
  const chats = useMessengerState(({ conversations }) => conversations)
  const isStarting = useMessengerState(({ loading }) => loading)
  // The list stays inactive until the messenger has loaded, because the calls are asked for by the
  // ids of its conversations.
  const { items, hasMore, loading, error, refresh, loadMore } = useRecentCalls(!isStarting)
  const { callBack, isCalling } = useCallBack()

  // Both conditions are checked again at each render, so a call disappears with its chat or when a
  // shorter retention no longer covers it.
  const rows = items.flatMap((call) => {
    const chat = chats.find(({ id }) => id === call.conversationId)
    return chat && isStillKept(call, chat) ? [{ call, chat }] : []
  })
  // While the messenger starts, calls may find no chat yet; counting that as loading shows the
  // spinner instead of the empty hint.
  const isLoading = loading || isStarting

  return (
    <div
      className={css.screen}
      onKeyDown={(event) => {
        moveIntoList(event)
        if (wide && event.key === 'Escape') router.back()
      }}
    >
      <div className={css.column}>
        <header className={css.bar}>
          {/* A wide window has no bar of tabs. */}
          {wide && <IconButton icon={chevronBack} label={t('common.back')} onPress={router.back} />}
          <h1>{t('navigation.calls')}</h1>
          <IconButton
            icon={personAddOutline}
            iconSize={22}
            label={t('navigation.contacts')}
            className={css.people}
            onPress={() => router.replace('/contacts')}
          />
        </header>
        {error && (
          <div className={css.failure} role="status">
            <p>{t('navigation.loadError')}</p>
            <Button look="plain" onPress={() => void refresh()}>
              {t('navigation.retry')}
            </Button>
          </div>
        )}
        {rows.length > 0 && (
          <ul className={css.list}>
            {rows.map(({ call, chat }) => (
              <CallRow key={call.id} call={call} chat={chat} disabled={isCalling} onCallBack={callBack} />
            ))}
          </ul>
        )}
        {!rows.length && isLoading && (
          <div className={css.waiting}>
            <Spinner />
          </div>
        )}
        {!rows.length && !isLoading && !error && <NoCalls />}
        {hasMore && (
          <Button look="plain" className={css.more} busy={loading} onPress={() => void loadMore()}>
            {t('navigation.more')}
          </Button>
        )}
      </div>
    </div>
  )
}

/** The service leaves out what is too old; this list may be older than that answer. */
const isStillKept = (call: RecentCall, { retentionMinutes }: Conversation) =>
  isKept(call, retentionMinutes, Date.now())

function NoCalls() {
  const { t } = useTranslation()
  return (
    <div className={css.nothing}>
      <span className={css.tile}>
        <Icon icon={callOutline} size={32} />
      </span>
      <h2>{t('navigation.empty')}</h2>
      <p>{t('navigation.emptyHint')}</p>
    </div>
  )
}

/** One call at a time, however quickly two buttons are pressed. */
function useCallBack() {
  const { t } = useTranslation()
  const { store, startCall } = useCalls()
  const { showAlert } = useAppAlert()
  const [isCalling, setIsCalling] = useState(false)
  // State changes only with the next render, so two quick presses would both still see `isCalling`
  // as false. The ref changes at once and stops the second.
  const guard = useRef(false)
  const isShown = useRef(true)
  useEffect(() => {
    // Set again here and not just in `useRef`, since React's strict mode runs the cleanup and then
    // the effect once more on mounting.
    isShown.current = true
    return () => {
      isShown.current = false
    }
  }, [])

  async function callBack({ conversationId, mediaKind }: RecentCall) {
    // Any phase but `idle` makes the press do nothing, `ended` included.
    if (guard.current || store.getState().phase !== 'idle') return
    guard.current = true
    setIsCalling(true)
    try {
      await startCall(conversationId, mediaKind)
    } catch {
      // The attempt may fail after the user has left the screen; then no alert appears.
      if (isShown.current) showAlert(t('navigation.callError'), t('navigation.retry'))
    } finally {
      // Released after success and failure alike. From then on the phase check alone holds back
      // another call.
      guard.current = false
      setIsCalling(false)
    }
  }
  return { callBack, isCalling }
}
