import { useLayoutEffect, useRef, useState, type KeyboardEvent } from 'react'

import { useAuth } from '../accounts/index.ts'
import { useRouter, useScreenParams } from '../frame/navigation/index.ts'
import { notices } from '../frame/notices/index.ts'
import { appState } from '../frame/pageState/index.ts'
import { usePreferences } from '../frame/preferences/index.ts'
import { Button, Spinner, useAppAlert, useWideWindow } from '../frame/ui/index.ts'
import { DesktopWorkspace } from '../frame/workspace/index.ts'
import { useMessenger, useMessengerState } from '../messaging/index.ts'
import { DeleteMessagesSheet } from './actions/DeleteMessagesSheet.tsx'
import { MessageActionMenu } from './actions/MessageActionMenu.tsx'
import css from './ChatScreen.module.css'
import { ChatWallpaper } from './ChatWallpaper.tsx'
import { Composer } from './composer/Composer.tsx'
import { MentionSuggestions } from './composer/MentionSuggestions.tsx'
import { playSendSound } from './composer/sendSound.ts'
import { ChatBar } from './header/ChatBar.tsx'
import { keepClear } from './timeline/scroller.ts'
import { NewestButton } from './timeline/NewestButton.tsx'
import { Timeline } from './timeline/Timeline.tsx'
import { ChatContext } from './useChat.ts'
import { createChatView, type ChatView } from './view.ts'

/** The screen of one conversation. In a wide window the list of all chats stands beside it and stays as it is. */
export function ChatScreen() {
  const { id = '' } = useScreenParams()
  const wide = useWideWindow()
  const { theme } = usePreferences()
  const view = useView(id)
  const room = <Room key={view.key} view={view} />

  if (wide) return <DesktopWorkspace conversationId={id}>{room}</DesktopWorkspace>
  return (
    <div className={css.window}>
      <ChatWallpaper dark={theme === 'dark'} />
      {room}
    </div>
  )
}

/** Another chat, or another person, gets a view of its own; coming back to one does too. */
function useView(conversationId: string): ChatView {
  const messenger = useMessenger()
  const { showAlert } = useAppAlert()
  const userId = useAuth().user?.id ?? ''
  const open = () =>
    createChatView({
      conversationId,
      userId,
      messenger,
      notices,
      appState,
      showAlert,
      writeClipboard: (text) => navigator.clipboard.writeText(text),
      playSendSound,
      now: Date.now,
    })

  const [view, setView] = useState(open)
  if (view.conversationId === conversationId && view.userId === userId) return view
  const next = open()
  setView(next)
  return next
}

function Room({ view }: { view: ChatView }) {
  const foot = useRef<HTMLElement>(null)
  const end = useRef<HTMLDivElement>(null)
  const isKnown = useMessengerState(({ conversations }) =>
    conversations.some(({ id }) => id === view.conversationId),
  )
  useLayoutEffect(() => {
    if (!isKnown) return undefined
    const letGo = keepClear(end.current!, foot.current!)
    const hide = view.show()
    return () => {
      hide()
      letGo()
    }
  }, [isKnown, view])
  if (!isKnown) return <Unknown />

  function press(event: KeyboardEvent) {
    const { key, ctrlKey, metaKey, altKey, target, nativeEvent } = event
    if (key === 'Escape' && !nativeEvent.isComposing && view.layers.back()) return event.preventDefault()
    // Words typed while a message has the focus are meant for the composer.
    const isLetter = key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey
    if (isLetter && !(target as Element).matches('input, textarea')) view.draft.takeFocus()
  }

  return (
    <ChatContext value={view}>
      <div className={css.room} tabIndex={-1} onKeyDown={press}>
        <ChatBar />
        <Timeline end={end} />
        <footer ref={foot} className={css.foot}>
          <NewestButton />
          <MentionSuggestions />
          <Composer />
        </footer>
      </div>
      <MessageActionMenu />
      <DeleteMessagesSheet />
    </ChatContext>
  )
}

/** Not loaded yet, or gone: then the way leads back to the others. */
function Unknown() {
  const loading = useMessengerState((state) => state.loading)
  const router = useRouter()
  useLayoutEffect(() => {
    if (!loading) router.replace('/(tabs)/chats')
  }, [loading, router])

  return (
    <div className={css.waiting}>
      {loading ? (
        <Spinner size={24} />
      ) : (
        <Button look="plain" onPress={() => router.replace('/(tabs)/chats')}>
          Вернуться к чатам
        </Button>
      )}
    </div>
  )
}
