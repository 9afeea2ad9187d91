/*
 * Uploads a message's file, and its soundtrack if there is a local one, with the given key, then
 * writes the resulting paths into the state and returns the encrypted envelope with the main
 * file's fields. sendNow in sends.ts takes a result of this shape and spreads it into the row it
 * inserts. The uploads must come first, since the envelope is made from the attachment that names
 * them. When a step fails, the files uploaded so far go to discard and the error goes on to the
 * caller.
 */
import type { AttachmentFiles, SealedFile } from '../../backend/attachmentFiles.ts'
import { encryptMessage } from '../../crypto/index.ts'
import { MEDIA_LIMITS } from '../../kinds/limits.ts'
import { serializeAttachmentPayload } from '../../payloads/index.ts'
import type { Attachment, Message } from '../../types.ts'
import type { Chats } from '../chats.ts'
import { NO_STORE, type SealedMessage } from './sends.ts'

export type SealAttachment = ReturnType<typeof createAttachmentSealing>

/** Uploads and seals a message that goes straight to the service, without the outbox. */
export function createAttachmentSealing({
  chats,
  files,
  discard,
}: {
  chats: Chats
  files: AttachmentFiles
  /** Takes back sealed files that no message will name. */
  discard: (paths: string[]) => void
}) {
  return async function seal(
    message: Message,
    attachment: Attachment,
    key: Uint8Array,
  ): Promise<SealedMessage> {
    // Refused before the first upload, so there is nothing to discard.
    if (attachment.fileChunks) throw new Error(NO_STORE)
    const { id: messageId, conversationId, forwardedFrom, agent } = message
    const place = { conversationId, messageId }
    // Filled as each upload ends: when the soundtrack fails, the main file is already listed and
    // is taken back.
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
        envelope: encryptMessage(serializeAttachmentPayload(sent, forwardedFrom, agent), key, place),
        attachmentPath: main.encryptedPath,
        attachmentNonce: main.encryptedNonce,
        attachmentAad: main.encryptedAad,
      }
    } catch (error) {
      discard(uploaded.map(({ path }) => path))
      throw error
    }
  }
}
