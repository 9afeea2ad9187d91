/*
 * Hands DesktopWorkspace to the chat screen as a component, not an element.
 */
import { ChatScreen } from '../../src/chat/index.ts'
import { DesktopWorkspace } from '../../src/main/workspace/DesktopWorkspace.tsx'

export default function Chat() {
  return <ChatScreen Workspace={DesktopWorkspace} />
}
