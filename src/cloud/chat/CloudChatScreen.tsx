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
import { useCloud, useCloudClient } from '../CloudProvider.tsx'
import { CloudHead, CloudText, SignedInOnly } from '../kit/index.ts'
import { AboutChat } from './AboutChat.tsx'
import { mayWrite } from './allowed.ts'
import css from './CloudChatScreen.module.css'
import { type CloudChatView, createCloudChat } from './cloudChat.ts'
import { CloudComposer } from './CloudComposer.tsx'
import { CloudMessages } from './CloudMessages.tsx'

/** The chat with one bot or channel. */
export function CloudChatScreen() {
  const { id = '' } = useScreenParams()
  return (
    <SignedInOnly>
      <OpenChat key={id} id={id} />
    </SignedInOnly>
  )
}

function OpenChat({ id }: { id: string }) {
  const client = useCloudClient()
  const { chats, refresh } = useCloud()
  const { showAlert } = useAppAlert()
  const [view] = useState(() =>
    createCloudChat({
      chatId: id,
      client,
      appState,
      refreshInbox: refresh,
      chooseFiles: () => chooseFiles({ accept: '', multiple: true }),
      saveFile: downloadBlob,
      showAlert,
    }),
  )
  useEffect(() => view.open(), [view])

  const chat = useStore(view.store, (state) => state.chat)
  const failed = useStore(view.store, (state) => !!state.error)
  const { ref: scroller, ...keys } = usePageKeys()
  const title = (chat ?? chats.find((known) => known.id === id))?.name ?? 'Загрузка…'

  return (
    <div
      {...keys}
      ref={scroller}
      aria-label={title}
      className={css.scroller}
      onScroll={({ currentTarget }) => view.moved(currentTarget.scrollTop > -2)}
    >
      <div className={css.column}>
        <CloudHead title={title}>
          <Status view={view} />
        </CloudHead>
        {chat ? (
          <>
            <AboutChat id={id} chat={chat} view={view} />
            <CloudMessages chat={chat} view={view} />
            {mayWrite(chat) ? (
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

/** What went wrong, what was done, and what the bot is doing. */
function Status({ view }: { view: CloudChatView }) {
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

function whyClosed({ kind, blocked }: CloudChat) {
  if (kind === 'channel') return 'Публикации создают администраторы канала.'
  return blocked ? 'Бот заблокирован' : 'Бот приостановлен или удалён'
}
