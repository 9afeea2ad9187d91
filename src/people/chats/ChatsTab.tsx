import { useState } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { AI_PLATFORM_ENABLED, hrefOf, Redirect, useScreenParams } from '../../frame/navigation/index.ts'
import { useWideWindow } from '../../frame/ui/index.ts'
import {
  desktopChatFilter,
  DesktopEmptyMessenger,
  desktopLandingChat,
  desktopPanel,
} from '../../frame/workspace/index.ts'
import { useMessengerState } from '../../messaging/index.ts'

export function ChatsTab() {
  return useWideWindow() ? <Landing /> : null
}

/** A wide window goes straight into a chat; the list stands beside it. */
function Landing() {
  const params = useScreenParams()
  const { user } = useAuth()
  const conversations = useMessengerState((state) => state.conversations)
  const loading = useMessengerState((state) => state.loading)

  const filter = AI_PLATFORM_ENABLED ? desktopChatFilter(params.filter) : 'all'
  const panel = desktopPanel(params.panel)
  const visible = AI_PLATFORM_ENABLED ? conversations : conversations.filter((chat) => !chat.aiRoom)
  const landing = desktopLandingChat(visible, user?.id ?? '', filter)

  // Whoever looks for people here isn't called away by a first chat, least of all by the one they are opening.
  const [wasFinding, setIsFinding] = useState(false)
  const isFinding = panel === 'people' && (wasFinding || (!landing && !loading))
  if (isFinding !== wasFinding) setIsFinding(isFinding)

  return landing && !isFinding ? (
    <Redirect to={hrefOf('/chat/[id]', { id: landing.id, filter, panel })} />
  ) : (
    <DesktopEmptyMessenger panel={panel} loading={loading} groups={filter === 'groups'} />
  )
}
