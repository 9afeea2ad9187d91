// Sends photos, videos, recordings and documents, alone or as an album.
import { attachmentLabel } from '../../kinds/index.ts'
import { validateAttachment } from '../../kinds/limits.ts'
import type { Album, Attachment, ForwardedFrom, Message } from '../../types.ts'
import type { SealAttachment } from './sealing.ts'
import type { Sends } from './sends.ts'

export function createAttachmentSends({ sends, seal }: { sends: Sends; seal: SealAttachment }) {
  // Shows the message, then hands it to the outbox, and sends it directly if the outbox doesn't
  // take it. The id comes back only after that.
  async function sendAttachment(
    conversationId: string,
    picked: Attachment,
    replyToId?: string,
    forwardedFrom?: ForwardedFrom,
  ): Promise<string | undefined> {
    if (!picked.localUri) throw new Error('Файл не найден')
    // A photo taken from an album and sent alone must not carry the old album along, with its
    // place and its neighbours.
    const { album: _, ...attachment } = picked
    validateAttachment(attachment)
    const message = sends.newMessage(conversationId, {
      plaintext: attachment.caption?.trim() || attachmentLabel(attachment),
      kind: attachment.kind,
      replyToId,
      forwardedFrom,
      attachment,
    })
    sends.show([message])
    // The outbox has one file for each message.
    const isQueued = !attachment.soundtrack && (await sends.queue([message]))
    // Also reached with a soundtrack, for which the queue isn't even asked.
    if (!isQueued) await sends.sendNow(message, (key) => seal(message, attachment, key))
    return message.id
  }

  return {
    sendAttachment,

    /** The answer is the id of the first photo, which carries the caption. */
    async sendImageAlbum(
      conversationId: string,
      images: Attachment[],
      caption?: string,
      replyToId?: string,
    ): Promise<string | undefined> {
      if (images.length < 1 || images.length > 10 || images.some(({ kind }) => kind !== 'image')) {
        throw new Error('Выберите от 1 до 10 фотографий')
      }
      // A single photo goes the usual way and so can be sent without the outbox, which an album
      // can't.
      if (images.length === 1) {
        return sendAttachment(conversationId, { ...images[0], caption }, replyToId)
      }
      const title = caption?.trim() || undefined
      const id = crypto.randomUUID()
      // All ids are made beforehand because each photo carries the full list of its album. A
      // missing or zero size becomes 1, so a ratio can still be worked out.
      const items: Album['items'] = images.map(({ width, height }) => ({
        messageId: crypto.randomUUID(),
        width: width || 1,
        height: height || 1,
      }))
      // Only a pattern for the others: its id is replaced and it is never shown. Each photo gets a
      // time one millisecond after the one before, so three photos stand at +0, +1 and +2 and keep
      // their order.
      const first = sends.newMessage(conversationId, { plaintext: '', kind: 'image' })
      const messages = images.map((image, index): Message => {
        const { messageId } = items[index]
        const own = index === 0 ? title : undefined
        const { reactions: _, ...message } = first
        return {
          ...message,
          id: messageId,
          plaintext: own ?? 'Фото',
          createdAt: new Date(Date.parse(first.createdAt) + index).toISOString(),
          replyToId,
          attachment: { ...image, id: messageId, caption: own, album: { id, index, items } },
        }
      })
      // All are checked before any is shown: one unfit photo stops the whole album and leaves
      // nothing in the chat.
      for (const { attachment } of messages) if (attachment) validateAttachment(attachment)
      sends.show(messages, title ?? `${images.length} фото`)
      // The album is queued as a whole. If it isn't taken, there is no direct way: every photo is
      // marked as failed and the error is thrown.
      if (await sends.queue(messages)) return messages[0].id
      sends.fail(messages)
      throw new Error('Для отправки альбомов установите последнюю версию Talvek')
    },
  }
}
