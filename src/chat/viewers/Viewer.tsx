/*
 * Picks the viewer that fits the kind of thing looked at and hands it the visibility and closing
 * props unchanged. Photos and videos arrive as message ids, so their messages are looked up in the
 * messenger's state and their files are taken through the chat. What is pressed in such a viewer
 * goes back to the chat's draft, forwarding or deletion, after one more look at the message.
 */
import { DocumentViewer } from '../../media/documents/DocumentViewer.tsx'
import { ImageViewer, type MessageActions } from '../../media/viewer/ImageViewer.tsx'
import type { Shown } from '../../media/viewer/MediaViewerShell.tsx'
import { VideoViewer } from '../../media/viewer/VideoViewer.tsx'
import { useMessengerState, type Message } from '../../messaging/index.ts'
import { isOwnMessage } from '../actions/operations.ts'
import { useChat } from '../useChat.ts'
import type { ChatView } from '../view.ts'
import { LinkPlayer } from './LinkPlayer.tsx'
import type { Viewed } from './viewers.ts'

export function Viewer({ viewed, ...shown }: Shown & { viewed: Viewed }) {
  const chat = useChat()
  const messages = useMessengerState((state) => state.messages[chat.conversationId])
  const find = (id: string) => messages?.find((message) => message.id === id)
  // False for a message that is gone, still being sent, or somebody else's.
  const mayDelete = (message: Message | undefined) =>
    !!message && message.status !== 'sending' && isOwnMessage(message, chat.userId)

  switch (viewed.kind) {
    case 'photos':
      return (
        <ImageViewer
          {...shown}
          {...actionsOf(chat)}
          images={viewed.ids.map((id) => {
            // A photo whose message is gone keeps its place, without a uri. Were it left out, the
            // later ones would move up and `index` could point at another photo.
            const message = find(id)
            return { id, uri: message?.attachment?.localUri, canDelete: mayDelete(message) }
          })}
          initialIndex={viewed.index}
          onLoadImage={chat.files.take}
        />
      )
    case 'video':
      return (
        <VideoViewer
          {...shown}
          {...actionsOf(chat)}
          messageId={viewed.messageId}
          canDelete={mayDelete(find(viewed.messageId))}
          onLoadVideo={chat.files.take}
        />
      )
    case 'document':
      return <DocumentViewer {...shown} {...viewed} />
    case 'player':
      return <LinkPlayer {...shown} {...viewed} />
  }
}

/** The message may have gone while it was looked at. */
function actionsOf({ message, draft, operations, forwarding }: ChatView): MessageActions {
  // Looks the message up by its id at the press, not at the drawing. If it is gone or still being
  // sent, the press does nothing.
  const still = (act: (message: Message) => void) => (id: string) => {
    const found = message(id)
    if (found && found.status !== 'sending') act(found)
  }
  return {
    onReply: still(draft.reply),
    onForward: still((found) => forwarding.ask([found])),
    onDelete: still((found) => operations.askToDelete([found])),
  }
}
