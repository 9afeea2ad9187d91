/*
 * Builds the screen of the conversation named in the route. `ChatScreen` makes the view for that
 * id and hands it down through `ChatContext`, from which the parts take it without props. `Room`
 * shows the bar, timeline and composer if the messenger knows the conversation, and `UnknownChat`
 * otherwise. While a known chat is on screen, the view is told so, and the end of the timeline is
 * tied to the foot.
 */
import { useLayoutEffect, useRef } from 'react'

import { useMessengerState } from '../messaging/index.ts'
import { useLeaveGuard, useScreenParams } from '../page/navigation/index.ts'
import { usePreferences } from '../page/preferences/index.ts'
import { ChatWallpaper } from '../ui/brand/ChatWallpaper.tsx'
import { useWideWindow } from '../ui/index.ts'
import { later } from '../ui/later.tsx'
import { CopiedToast } from './actions/CopiedToast.tsx'
import { AiRoomPart } from './AiRoomPart.tsx'
import css from './ChatScreen.module.css'
import { Composer } from './composer/Composer.tsx'
import { NoteRecording } from './composer/recording/note/NoteRecording.tsx'
import { useProposedText } from './composer/useProposedText.ts'
import { MentionSuggestions } from './composer/MentionSuggestions.tsx'
import { ChatBar } from './header/ChatBar.tsx'
import { NewestButton } from './timeline/NewestButton.tsx'
import { keepClear, passWheelOn } from './timeline/scroller.ts'
import { Timeline } from './timeline/Timeline.tsx'
import { UnknownChat } from './UnknownChat.tsx'
import { ChatContext } from './useChat.ts'
import { useKeys } from './useKeys.ts'
import { useView } from './useView.ts'
import type { ChatView } from './view.ts'
import { ChatViewers } from './viewers/ChatViewers.tsx'

/**
 * Imported dynamically, so the code of the layers isn't part of what the screen itself needs in
 * order to load.
 */
const ChatLayers = later(async () => (await import('./ChatLayers.tsx')).ChatLayers)
const ExpressionPanel = later(
  async () => (await import('./composer/expression/ExpressionPanel.tsx')).ExpressionPanel,
)

/** The screen of one conversation. */
export function ChatScreen() {
  // Without an id in the route the empty one is used, and the chat is treated like any other that
  // the messenger doesn't know.
  const { id = '' } = useScreenParams()
  const wide = useWideWindow()
  const { theme } = usePreferences()
  const view = useView(id)
  useProposedText(view)
  // Going elsewhere is always allowed; for any other way the view decides.
  useLeaveGuard((way) => way === 'elsewhere' || view.mayGoBack())
  // One element for both layouts. Its place in the tree differs between them, so React mounts the
  // room anew when the width changes sides.
  const room = <Room view={view} />

  return (
    <ChatContext value={view}>
      {wide ? (
        room
      ) : (
        <div className={css.window}>
          <ChatWallpaper dark={theme === 'dark'} />
          {room}
        </div>
      )}
      {/* A film goes on when the window becomes narrow, which makes the rest anew. */}
      <ChatViewers key={view.key} />
    </ChatContext>
  )
}

function Room({ view }: { view: ChatView }) {
  const room = useRef<HTMLDivElement>(null)
  const foot = useRef<HTMLElement>(null)
  const end = useRef<HTMLDivElement>(null)
  const isKnown = useMessengerState(({ conversations }) =>
    conversations.some(({ id }) => id === view.conversationId),
  )
  // A layout effect, because it needs the mounted elements and should act before the browser
  // paints. An unknown chat has none of them: its refs are null, hence the early return. When the
  // chat becomes known, `isKnown` runs the effect again.
  useLayoutEffect(() => {
    if (!isKnown) return undefined
    const letGo = keepClear(end.current!, foot.current!)
    const hide = view.show()
    // Undone in reverse order: the view is hidden first, then the foot is let go.
    return () => {
      hide()
      letGo()
    }
  }, [isKnown, view])
  // Stands before the early return because hooks must run in the same order at every render.
  useKeys(view, room)
  if (!isKnown) return <UnknownChat />

  return (
    <>
      <div
        ref={room}
        className={css.room}
        tabIndex={-1}
        onWheel={(event) => passWheelOn(end.current!.parentElement!, event)}
      >
        <ChatBar />
        <AiRoomPart name="Status" />
        <Timeline key={view.key} end={end} />
        <footer ref={foot} className={css.foot}>
          <NewestButton />
          <CopiedToast />
          <NoteRecording />
          <MentionSuggestions />
          <AiRoomPart name="Cards" />
          <Composer />
          <ExpressionPanel />
        </footer>
      </div>
      <ChatLayers />
    </>
  )
}
