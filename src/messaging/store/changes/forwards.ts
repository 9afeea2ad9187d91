// Sends messages on to another chat, under the name of whoever wrote them first.
import type { Matter } from '../../../lib/work/matter.ts'
import { carriers } from '../../kinds/index.ts'
import type { Attachment, ForwardedFrom, Message } from '../../types.ts'
import type { Chats } from '../chats.ts'
import type { RestoredAttachment } from '../files/restore.ts'
import { byTime } from '../windows/merge.ts'

export type Forwards = ReturnType<typeof createForwards>

export function createForwards({
  chats,
  matter,
  userId,
  restoreConversationAttachment,
  sendText,
  sendAttachment,
}: {
  chats: Chats
  matter: Matter
  userId: string
  restoreConversationAttachment: (conversationId: string, messageId: string) => Promise<RestoredAttachment>
  sendText: (id: string, text: string, replyToId: undefined, origin: ForwardedFrom) => Promise<unknown>
  sendAttachment: (
    id: string,
    attachment: Attachment,
    replyToId: undefined,
    origin: ForwardedFrom,
  ) => Promise<unknown>
}) {
  const { still } = matter.and(() => true, 'forward_session_changed')

  // The first author survives any number of hops: what A wrote and B forwarded still names A when
  // C sends it on.
  function originOf(message: Message): ForwardedFrom {
    if (message.forwardedFrom) return message.forwardedFrom
    const members = chats.conversation(message.conversationId)?.members ?? []
    const known = members.find(({ id }) => id === message.senderId)
    // The user may be missing from this chat's own member list, so the name is looked up among the
    // members of all listed chats.
    const own = chats
      .get()
      .conversations.flatMap((row) => row.members)
      .find(({ id }) => id === userId)
    const sender = known ?? (message.senderId === userId ? own : undefined)
    // Uses || and not ??, so that a name of blanks alone, empty after trimming, also gives way to
    // the handle and then to the general word.
    return {
      senderId: message.senderId,
      senderName: sender?.displayName.trim() || sender?.handle.trim() || 'Участник',
    }
  }

  // Kinds marked fetchedToForward are restored first and sent from the restored message; others go
  // out as they were passed in.
  async function forward(target: string, message: Message) {
    const restored =
      message.attachment && carriers[message.attachment.kind].fetchedToForward
        ? await still(restoreConversationAttachment(message.conversationId, message.id))
        : null
    try {
      const source = restored?.message ?? message
      const origin = originOf(source)
      await still(
        source.attachment
          ? sendAttachment(target, freshCopy(source.attachment), undefined, origin)
          : sendText(target, source.plaintext, undefined, origin),
      )
    } finally {
      // Released only after the send has settled, since the attachment being sent comes from the
      // restored message; a failed send releases it too.
      restored?.release()
    }
  }

  return {
    async forwardMessages(targetConversationId: string, messages: readonly Message[]) {
      // A kind that is fetched on forwarding needs no local file yet. Any other attachment needs
      // its own, and one for its soundtrack if it has one.
      const isLoaded = ({ attachment }: Message) =>
        !attachment ||
        carriers[attachment.kind].fetchedToForward ||
        (attachment.localUri && (!attachment.soundtrack || attachment.soundtrack.localUri))
      // Checked for the whole selection before the first send, so a file that isn't loaded can't
      // leave half of it forwarded.
      if (!messages.every(isLoaded)) throw new Error('Сначала дождитесь загрузки всех выбранных файлов')
      // One after another, so that the copies keep the order of the originals. A failure stops the
      // rest; what went before stays sent.
      for (const message of messages.toSorted(byTime)) await forward(targetConversationId, message)
    },
  }
}

/** The sealed file belongs to the first message and its chat's key; the copy gets its own. */
function freshCopy(attachment: Attachment): Attachment {
  // Spread after the old values, so these undefined fields overwrite them, for the attachment and
  // for its soundtrack alike.
  const sealed = { encryptedPath: undefined, encryptedNonce: undefined, encryptedAad: undefined }
  const { soundtrack } = attachment
  return {
    ...attachment,
    ...sealed,
    id: crypto.randomUUID(),
    album: undefined,
    soundtrack: soundtrack && { ...soundtrack, ...sealed },
  }
}
