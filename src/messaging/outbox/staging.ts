/*
 * Copies the local file behind an attachment into the cache and returns a new message whose
 * localUri points at that copy. Addresses with blob: or ruvo-media: are opened as a source and
 * streamed in chunks; other addresses are fetched whole into memory. Both routes run the same size
 * check before the cache is written, and both store a pinned copy under the message's id and
 * conversation.
 */
import type { LocalCache } from '../cache/index.ts'
import { MEDIA_LIMITS, validateAttachment } from '../kinds/limits.ts'
import { COPY_BYTES, readFileChunks, type OpenFileSource } from '../transfer/index.ts'
import type { Attachment, Message } from '../types.ts'

const TOO_LARGE = 'Файл превышает допустимый размер'
const UNREADABLE = 'Исходный файл недоступен. Выберите его ещё раз.'

/** Moved, changed or deleted since it was picked. */
function sayUnreadable(error: unknown): never {
  // Errors from checkSize do not begin with "file_", so inside the streaming route they pass
  // through here with their own wording.
  const isOfFile = error instanceof Error && error.message.startsWith('file_')
  throw isOfFile ? new Error(UNREADABLE, { cause: error }) : error
}

/** Copies a message's file into the cache: what people picked may be gone when the message is sent. */
export function createStaging({
  fetch,
  openSource,
}: {
  fetch: typeof globalThis.fetch
  openSource: OpenFileSource
}) {
  function checkSize(attachment: Attachment, size: number, changed: string) {
    // A file of zero bytes is refused too. Without a recorded size there is nothing to compare,
    // and the measured size is stored later.
    if (!size || (attachment.size !== undefined && attachment.size !== size)) throw new Error(changed)
    if (size > MEDIA_LIMITS[attachment.kind].maxBytes) throw new Error(TOO_LARGE)
  }

  return async (cache: LocalCache, message: Message): Promise<Message> => {
    const { id, conversationId, attachment } = message
    if (!attachment) return message
    validateAttachment(attachment)
    const { localUri, mimeType, soundtrack } = attachment
    if (soundtrack) throw new Error('outbox_attachment_invalid')
    if (!localUri) throw new Error(UNREADABLE) // the application ended before it was copied
    const options = { pinned: true }

    if (/^(blob|ruvo-media):/.test(localUri)) {
      const source = await openSource(localUri).catch(sayUnreadable)
      try {
        const { size } = source
        checkSize(attachment, size, UNREADABLE)
        const chunks = readFileChunks(source, COPY_BYTES)
        const uri = await cache.putMediaStream(id, conversationId, mimeType, size, chunks, options)
        return { ...message, attachment: { ...attachment, size, localUri: uri } }
      } catch (error) {
        return sayUnreadable(error)
      } finally {
        source.close()
      }
    }

    const answer = await fetch(localUri).catch(() => null)
    // A failed fetch and an answer that is not ok both become zero bytes, which checkSize then
    // refuses.
    const bytes = new Uint8Array(answer?.ok ? await answer.arrayBuffer() : new ArrayBuffer(0))
    checkSize(attachment, bytes.length, 'Исходный файл недоступен. Откройте его и повторите отправку.')
    const uri = await cache.putMedia(id, conversationId, mimeType, bytes, options)
    return { ...message, attachment: { ...attachment, size: bytes.length, localUri: uri } }
  }
}
