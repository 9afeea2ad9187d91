// Sends photos, videos, recordings and documents, alone or as an album.
import type { AttachmentFiles, SealedFile } from '../../backend/attachmentFiles.ts'
import { encryptMessage } from '../../crypto/index.ts'
import { attachmentLabel } from '../../kinds/index.ts'
import { MEDIA_LIMITS, validateAttachment } from '../../kinds/limits.ts'
import { serializeAttachmentPayload } from '../../payloads/index.ts'
import type { Album, Attachment, ForwardedFrom, Message } from '../../types.ts'
import type { Chats } from '../chats.ts'
import { NO_STORE, type SealedMessage, type Sends } from './sends.ts'

export function createAttachmentSends({
  chats,
  sends,
  files,
  discard,
}: {
  chats: Chats
  sends: Sends
  files: AttachmentFiles
  /** Takes back sealed files that no message will name. */
  discard: (paths: string[]) => void
}) {
  /** Uploads and seals a message for a computer without an outbox. */
  async function seal(message: Message, attachment: Attachment, key: Uint8Array): Promise<SealedMessage> {
    if (attachment.fileChunks) throw new Error(NO_STORE)
    const { id: messageId, conversationId, forwardedFrom } = message
    const place = { conversationId, messageId }
    const uploaded: SealedFile[] = []
    const upload = async (uri: string, mediaKind: Attachment['kind'], variant?: 'soundtrack') => {
      const { maxBytes } = MEDIA_LIMITS[mediaKind]
      const file = await files.uploadEncryptedAttachment({ uri, ...place, mediaKind, key, maxBytes, variant })
      uploaded.push(file)
      return { encryptedPath: file.path, encryptedNonce: file.nonce, encryptedAad: file.aad }
    }
    try {
      const main = await upload(attachment.localUri ?? '', attachment.kind)
      const { soundtrack } = attachment
      const track = soundtrack?.localUri ? await upload(soundtrack.localUri, 'audio', 'soundtrack') : {}
      const sent = { ...attachment, ...main, soundtrack: soundtrack && { ...soundtrack, ...track } }
      chats.changeMessage(conversationId, messageId, (copy) => ({ ...copy, attachment: sent }))
      return {
        envelope: encryptMessage(serializeAttachmentPayload(sent, forwardedFrom), key, place),
        attachmentPath: main.encryptedPath,
        attachmentNonce: main.encryptedNonce,
        attachmentAad: main.encryptedAad,
      }
    } catch (error) {
      discard(uploaded.map(({ path }) => path))
      throw error
    }
  }

  async function sendAttachment(
    conversationId: string,
    picked: Attachment,
    replyToId?: string,
    forwardedFrom?: ForwardedFrom,
  ): Promise<string | undefined> {
    if (!picked.localUri) throw new Error('Файл не найден')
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
    if (!isQueued) await sends.sendNow(message, (key) => seal(message, attachment, key))
    return message.id
  }

  return {
    sendAttachment,

    async sendImageAlbum(conversationId: string, images: Attachment[], caption?: string, replyToId?: string) {
      if (images.length < 1 || images.length > 10 || images.some(({ kind }) => kind !== 'image')) {
        throw new Error('Выберите от 1 до 10 фотографий')
      }
      if (images.length === 1) {
        await sendAttachment(conversationId, { ...images[0], caption }, replyToId)
        return
      }
      const title = caption?.trim() || undefined
      const id = crypto.randomUUID()
      const items: Album['items'] = images.map(({ width, height }) => ({
        messageId: crypto.randomUUID(),
        width: width || 1,
        height: height || 1,
      }))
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
      for (const { attachment } of messages) if (attachment) validateAttachment(attachment)
      sends.show(messages, title ?? `${images.length} фото`)
      if (await sends.queue(messages)) return
      sends.fail(messages)
      throw new Error('Для отправки альбомов установите последнюю версию Talvek')
    },
  }
}
