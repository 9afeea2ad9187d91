/*
 * Decides what the tab of chats shows. A narrow window gets the list as a screen of its own,
 * loaded when first needed. A wide one is redirected into a chat, or gets the empty messenger if
 * there is none to land on or somebody is looking for people.
 */
import { lazy, Suspense, useMemo, useState } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { useMessengerState, type Conversation } from '../../messaging/index.ts'
import { AI_PLATFORM_ENABLED, hrefOf, Redirect, useScreenParams } from '../../page/navigation/index.ts'
import { useWideWindow } from '../../ui/index.ts'
import { desktopChatFilter, desktopLandingChat, desktopPanel } from './chatFilter.ts'
import { DesktopEmptyMessenger } from './DesktopEmptyMessenger.tsx'

const ChatsScreen = lazy(async () => ({
  default: (await import('../../people/chats/ChatsScreen.tsx')).ChatsScreen,
}))

export function ChatsTab() {
  const wide = useWideWindow()
  const all = useMessengerState((state) => state.conversations)
  const conversations = useMemo(() => (AI_PLATFORM_ENABLED ? all : all.filter((chat) => !chat.aiRoom)), [all])
  if (wide) return <Landing conversations={conversations} />
  return (
    <Suspense>
      <ChatsScreen conversations={conversations} />
    </Suspense>
  )
}

/** A wide window goes straight into a chat; the list stands beside it. */
function Landing({ conversations }: { conversations: readonly Conversation[] }) {
  const params = useScreenParams()
  const { user } = useAuth()
  const loading = useMessengerState((state) => state.loading)
  const filter = AI_PLATFORM_ENABLED ? desktopChatFilter(params.filter) : 'all'
  const panel = desktopPanel(params.panel)
  const landing = desktopLandingChat(conversations, user?.id ?? '', filter)

  // Whoever looks for people here isn't called away by a first chat, least of all by the one they are opening.
  const [wasFinding, setIsFinding] = useState(false)
  // Turns true when the people are open, loading is over and there is no chat. It then holds even
  // after a first chat arrives, until the panel changes.
  const isFinding = panel === 'people' && (wasFinding || (!landing && !loading))
  // Set while rendering, so React renders again at once, before a redirect could slip in. The
  // comparison ends the loop, as the next render finds both equal.
  if (isFinding !== wasFinding) setIsFinding(isFinding)

  return landing && !isFinding ? (
    <Redirect to={hrefOf('/chat/[id]', { id: landing.id, filter, panel })} />
  ) : (
    <DesktopEmptyMessenger panel={panel} loading={loading} groups={filter === 'groups'} />
  )
}
