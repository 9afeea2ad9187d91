/*
 * Opens one chat by the id in the route and lays out its head, messages and composer in a single
 * scroller. The view object holds the chat's state and talks to the service; Room subscribes to
 * parts of its store, tells it when the screen opens or closes, and reports whether the newest
 * message is in sight. Views are kept in a collection of opened chats that outlives this screen,
 * so coming back finds the same draft and messages.
 */
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import type { CloudChat } from '../../../supabase/functions/_cloud/contract.ts'
import { HistoryLoadingSkeleton } from '../../chat/timeline/blank/HistoryLoadingSkeleton.tsx'
import { chooseFiles } from '../../media/picking/chooseFiles.ts'
import { downloadBlob } from '../../media/saving/browser.ts'
import { appState } from '../../page/appState.ts'
import { usePageKeys } from '../../page/layout/usePageKeys.ts'
import { useScreenParams } from '../../page/navigation/index.ts'
import { useAppAlert } from '../../ui/index.ts'
import { useCloud, useCloudClient, useOpenedChats } from '../CloudProvider.tsx'
import { CloudHead, CloudText, SignedInOnly } from '../kit/index.ts'
import { AboutChat } from './AboutChat.tsx'
import { mayWrite } from './allowed.ts'
import css from './CloudChatScreen.module.css'
import { type CloudChatView, createCloudChat } from './cloudChat.ts'
import { CloudComposer } from './CloudComposer.tsx'
import { CloudMessages } from './CloudMessages.tsx'

/** The chat with one bot or channel. */
export const CloudChatScreen = () => (
  <SignedInOnly>
    <OpenChat />
  </SignedInOnly>
)

function OpenChat() {
  const { id = '' } = useScreenParams()
  // The key remounts Room when the id changes. Without it the state in useView would go on holding
  // the view of the previous chat, since its initializer runs just once per mount.
  return <Room key={id} chatId={id} />
}

/** As it was left: what could not be sent is still there. */
function useView(chatId: string): CloudChatView {
  const client = useCloudClient()
  const { refresh } = useCloud()
  const { showAlert } = useAppAlert()
  const opened = useOpenedChats()
  // An already opened view wins over a new one; creating it lazily inside the initializer keeps
  // later renders from building views that nobody uses.
  const [view] = useState(
    () =>
      opened.get(chatId) ??
      createCloudChat({
        chatId,
        client,
        appState,
        refreshInbox: refresh,
        chooseFiles: () => chooseFiles({ accept: '', multiple: true }),
        saveFile: downloadBlob,
        showAlert,
      }),
  )
  // Registration waits for an effect, so rendering itself changes nothing outside. Setting the
  // same view again on a return visit is harmless.
  useEffect(() => void opened.set(chatId, view), [opened, chatId, view])
  return view
}

function Room({ chatId }: { chatId: string }) {
  const view = useView(chatId)
  const { chats } = useCloud()
  const chat = useStore(view.store, (state) => state.chat)
  // Reduced to a boolean, so that one error text replacing another doesn't redraw the whole room;
  // Status shows the text itself.
  const failed = useStore(view.store, (state) => !!state.error)
  const isEditing = useStore(view.draft.store, ({ editing }) => !!editing)
  const { ref: scroller, ...keys } = usePageKeys()
  // Until the chat has loaded, the inbox entry with the same id can already supply the name for
  // the title.
  const known = chat ?? chats.find(({ id }) => id === chatId)
  const title = known?.name ?? (failed ? 'Чат недоступен' : 'Загрузка…')
  // open() returns the function that closes the view, and the effect hands it to React as its
  // cleanup. The ref is set by then, because effects run after the commit.
  useEffect(() => view.open(isAtNewest(scroller.current!)), [view, scroller])

  return (
    <div
      {...keys}
      ref={scroller}
      aria-label={title}
      className={css.scroller}
      onScroll={({ currentTarget }) => view.moved(isAtNewest(currentTarget))}
    >
      <div className={css.column}>
        <CloudHead title={title}>
          <Status view={view} />
        </CloudHead>
        {chat ? (
          <>
            <AboutChat chat={chat} view={view} />
            <CloudMessages chat={chat} view={view} />
            {/* some administrators only correct what others publish */}
            {mayWrite(chat) || (isEditing && chat.kind === 'channel') ? (
              <CloudComposer view={view} onSend={() => scroller.current!.scrollTo({ top: 0 })} />
            ) : (
              <p className={css.closed}>{whyClosed(chat)}</p>
            )}
          </>
        ) : (
          <div className={css.waiting}>{!failed && <HistoryLoadingSkeleton />}</div>
        )}
      </div>
    </div>
  )
}

/** Its lower edge is the origin. */
const isAtNewest = ({ scrollTop }: HTMLElement) => scrollTop > -2

/** What went wrong, what was done, and what the bot is doing. */
function Status({ view }: { view: CloudChatView }) {
  // Takes the whole state, and so redraws with every change of it; as a component of its own it
  // spares Room those redraws.
  const { error, notice, chat } = useStore(view.store)
  return (
    <div className={css.status}>
      {error && <CloudText error>{error}</CloudText>}
      <div role="status">
        {notice && <p>{notice}</p>}
        {chat?.activity && (
          <p className={css.activity}>
            {chat.activity === 'typing' ? 'Бот печатает…' : 'Бот готовит вложение…'}
          </p>
        )}
      </div>
    </div>
  )
}

/**
 * Asked only once writing has been ruled out, so for a bot that isn't blocked the remaining
 * reasons are that it is inactive or deleted.
 */
function whyClosed({ kind, blocked }: CloudChat) {
  if (kind === 'channel') return 'Публикации создают администраторы канала.'
  return blocked ? 'Бот заблокирован' : 'Бот приостановлен или удалён'
}
