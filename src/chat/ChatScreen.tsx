import { useEffect, useLayoutEffect, useRef, type WheelEvent } from 'react'

import { useScreenParams } from '../frame/navigation/index.ts'
import { usePreferences } from '../frame/preferences/index.ts'
import { useWideWindow } from '../frame/ui/index.ts'
import { DesktopWorkspace } from '../frame/workspace/index.ts'
import { useMessengerState } from '../messaging/index.ts'
import { DeleteMessagesSheet } from './actions/DeleteMessagesSheet.tsx'
import { MessageActionMenu } from './actions/MessageActionMenu.tsx'
import css from './ChatScreen.module.css'
import { ChatWallpaper } from './ChatWallpaper.tsx'
import { Composer } from './composer/Composer.tsx'
import { MentionSuggestions } from './composer/MentionSuggestions.tsx'
import { ChatBar } from './header/ChatBar.tsx'
import { NewestButton } from './timeline/NewestButton.tsx'
import { keepClear } from './timeline/scroller.ts'
import { Timeline } from './timeline/Timeline.tsx'
import { UnknownChat } from './UnknownChat.tsx'
import { ChatContext } from './useChat.ts'
import { useView } from './useView.ts'
import type { ChatView } from './view.ts'

/** The screen of one conversation. In a wide window the list of all chats stands beside it and stays as it is. */
export function ChatScreen() {
  const { id = '' } = useScreenParams()
  const wide = useWideWindow()
  const { theme } = usePreferences()
  const view = useView(id)
  const room = <Room view={view} />

  if (wide) return <DesktopWorkspace conversationId={id}>{room}</DesktopWorkspace>
  return (
    <div className={css.window}>
      <ChatWallpaper dark={theme === 'dark'} />
      {room}
    </div>
  )
}

function Room({ view }: { view: ChatView }) {
  const room = useRef<HTMLDivElement>(null)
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
  useEffect(() => {
    function press(event: KeyboardEvent) {
      const { key, ctrlKey, metaKey, altKey, isComposing } = event
      const target = event.target as Element
      // A button that takes itself away, as the one that ends a search, leaves the focus nowhere.
      if (target !== document.body && !room.current?.contains(target)) return
      if (key === 'Escape' && !isComposing && view.layers.back()) return event.preventDefault()
      // Words typed while a message has the focus are meant for the composer.
      const isLetter = key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey
      if (isLetter && !target.matches('input, textarea')) view.draft.takeFocus()
    }
    addEventListener('keydown', press)
    return () => removeEventListener('keydown', press)
  }, [view])
  if (!isKnown) return <UnknownChat />

  /** Bars and buttons lie over the list, and one may appear under a resting pointer: the wheel still moves the list. */
  function passOn({ target, deltaY }: WheelEvent) {
    const list = end.current!.parentElement!
    const over = target as Element
    const scrollsItself = over.matches('textarea') && over.scrollHeight > over.clientHeight
    if (!list.contains(over) && !scrollsItself) list.scrollBy(0, deltaY)
  }

  return (
    <ChatContext value={view}>
      <div ref={room} className={css.room} tabIndex={-1} onWheel={passOn}>
        <ChatBar />
        <Timeline key={view.key} end={end} />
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
