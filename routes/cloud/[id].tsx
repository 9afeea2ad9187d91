/*
 * Hands DesktopWorkspace to the cloud chat screen as a component, like the chat route.
 */
import { CloudChatScreen } from '../../src/cloud/chat/CloudChatScreen.tsx'
import { DesktopWorkspace } from '../../src/main/workspace/DesktopWorkspace.tsx'

export default function CloudChat() {
  return <CloudChatScreen Workspace={DesktopWorkspace} />
}
