import { DeleteMessagesSheet } from './actions/DeleteMessagesSheet.tsx'
import { ForwardMessageSheet } from './actions/forward/ForwardMessageSheet.tsx'
import { MessageActionMenu } from './actions/MessageActionMenu.tsx'
import { DeleteCallsSheet } from './calls/DeleteCallsSheet.tsx'
import { AttachSheet } from './composer/attach/AttachSheet.tsx'
import { ChatMenu } from './menu/ChatMenu.tsx'

/** Everything that can lie over an open chat; none of it is there at first. */
export function ChatLayers() {
  return (
    <>
      <MessageActionMenu />
      <DeleteMessagesSheet />
      <DeleteCallsSheet />
      <ForwardMessageSheet />
      <ChatMenu />
      <AttachSheet />
    </>
  )
}
