/*
 * Decides what the chats address shows in a wide window: a redirect into a chat when there is one
 * to land on, otherwise the empty view. Filter and panel are read from the address and carried
 * along into the chat's address.
 */
import { Navigate } from 'react-router'
import { useAuth } from '../../accounts/index.ts'
import { useMessengerState } from '../../messaging/index.ts'
import { AI_PLATFORM_ENABLED, hrefOf, useScreenParams } from '../navigation/index.ts'
import { useWideWindow } from '../ui/index.ts'
import { desktopChatFilter, desktopLandingChat, desktopPanel } from './chatFilter.ts'
import { DesktopEmptyMessenger } from './DesktopEmptyMessenger.tsx'

/** A wide window goes straight into a chat; the list stands beside it. */
export function ChatsTab() {
  const wide = useWideWindow()
  const params = useScreenParams()
  const { user } = useAuth()
  const conversations = useMessengerState((state) => state.conversations)
  const loading = useMessengerState((state) => state.loading)
  // Must come after the hooks above, since the window can change its width between renders.
  if (!wide) return null

  const filter = AI_PLATFORM_ENABLED ? desktopChatFilter(params.filter) : 'all'
  const panel = desktopPanel(params.panel)
  // With the platform off, AI rooms are removed before the choice, so none of them can become the
  // landing chat.
  const visible = AI_PLATFORM_ENABLED ? conversations : conversations.filter((chat) => !chat.aiRoom)
  const landing = desktopLandingChat(visible, user?.id ?? '', filter)

  return landing ? (
    <Navigate to={hrefOf('/chat/[id]', { id: landing.id, filter, panel })} replace />
  ) : (
    <DesktopEmptyMessenger panel={panel} loading={loading} groups={filter === 'groups'} />
  )
}
