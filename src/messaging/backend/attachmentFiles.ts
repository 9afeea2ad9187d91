// Moves whole attachments: sealed on their way to the media store, opened on their way back.
import type { LocalCache } from '../cache/index.ts'
import type { Sealer } from '../crypto/index.ts'
import {
  fileChunkFormat,
  readDocumentBytes,
  type DecryptedMedia,
  type FileDownload,
  type MediaService,
} from '../transfer/index.ts'
import type { Attachment, AttachmentKind } from '../types.ts'

/** Larger ones come in chunks and are never held whole. */
const MAX_WHOLE_BYTES = 100 * 1024 * 1024 + 64
/**
 * Says nothing of what is inside: the store is told only that these are bytes.
 */
const SEALED_TYPE = 'application/octet-stream'

/** Asked for again, it would be the same. */
export class BrokenFileError extends Error {}

/**
 * What upload returns and download needs again; without the nonce or the aad the file can't be
 * opened.
 */
export type SealedFile = { path: string; nonce: string; aad: string }
export type AttachmentFiles = ReturnType<typeof createAttachmentFiles>

/** One file of a message: its attachment, or the soundtrack beside it. */
export type WantedFile = {
  /**
   * Together with the message's id it forms the string that is given to the sealer. It must be the
   * same as at the upload.
   */
  conversationId: string
  /** The message. */
  id: string
  /** Under which id the readable file is kept. */
  fileId: string
  attachment: Pick<
    Attachment,
    'encryptedPath' | 'encryptedNonce' | 'encryptedAad' | 'mimeType' | 'size' | 'fileChunks'
  > & { kind?: AttachmentKind }
  expiresAt?: string
  /**
   * Ends the requests for the file's parts, or is handed on to the download in chunks.
   */
  signal?: AbortSignal
  /**
   * Counts sealed bytes when a file is fetched whole, after each part that has arrived.
   */
  progress?: (bytes: number, total: number) => void
}

export function createAttachmentFiles({
  media,
  downloadFile,
  decrypted,
  sealer,
  fetch,
  cache,
}: {
  media: MediaService
  downloadFile: (download: FileDownload) => Promise<string>
  /** Where readable files are held without a cache. */
  decrypted: DecryptedMedia
  sealer: Sealer
  fetch: typeof globalThis.fetch
  /**
   * A function, since the cache may come and go during the life of this object; each call asks for
   * the present one.
   */
  cache: () => LocalCache | null
}) {
  async function readBytes(uri: string): Promise<Uint8Array> {
    const response = await fetch(uri)
    if (!response.ok) throw new Error(`Не удалось прочитать файл (${response.status})`)
    return new Uint8Array(await response.arrayBuffer())
  }

  // Fetches all parts into one buffer of the announced size and opens it. A BrokenFileError means
  // that another try won't help; a failed request or a wrong number of bytes is a plain Error.
  async function download({ conversationId, id, attachment, signal, progress }: WantedFile, key: Uint8Array) {
    const { encryptedPath = '', encryptedNonce: nonce, encryptedAad: aad, size } = attachment
    const found = (await media.getMediaDownloads([encryptedPath])).get(encryptedPath)
    if (!found?.urls.length || !nonce || !aad) {
      throw new BrokenFileError('Не удалось получить ссылку на зашифрованный файл')
    }
    const { urls, byteSize } = found
    // Checked before the buffer is made, as the size comes from the service and decides how much
    // memory is taken.
    if (!Number.isSafeInteger(byteSize) || byteSize > MAX_WHOLE_BYTES) {
      throw new BrokenFileError('attachment_requires_stream_reader')
    }
    const ciphertext = new Uint8Array(byteSize)
    let at = 0
    for (const url of urls) {
      const response = await fetch(url, { signal })
      if (!response.ok) throw new Error(`Could not download encrypted attachment (${response.status})`)
      const part = new Uint8Array(await response.arrayBuffer())
      // Asked before copying, because set would throw a RangeError of its own if the part didn't
      // fit.
      if (at + part.length > byteSize) throw new Error('Зашифрованный файл загружен не полностью')
      ciphertext.set(part, at)
      at += part.length
      progress?.(at, byteSize)
    }
    // Too few bytes would leave zeros at the end of the buffer.
    if (at !== byteSize) throw new Error('Зашифрованный файл загружен не полностью')
    const plain = await sealer
      .decryptBytesRawAsync({ ciphertext, nonce, aad }, key, `${conversationId}:${id}`)
      .catch((cause: unknown) => {
        throw new BrokenFileError('Не удалось расшифровать файл', { cause })
      })
    // Compares the opened bytes, not the sealed ones; a message that names no size skips this.
    if (size !== undefined && plain.length !== size)
      throw new BrokenFileError('Размер исходного файла не совпадает')
    return plain
  }

  return {
    /** Gives what the message's row must name. */
    async uploadEncryptedAttachment({
      uri,
      conversationId,
      messageId,
      mediaKind,
      key,
      maxBytes,
      variant,
    }: {
      uri: string
      conversationId: string
      messageId: string
      mediaKind: AttachmentKind
      key: Uint8Array
      maxBytes: number
      variant?: 'soundtrack'
    }): Promise<SealedFile> {
      // Documents have a reader of their own; everything else is fetched whole from its address.
      const bytes = mediaKind === 'document' ? await readDocumentBytes(fetch, uri) : await readBytes(uri)
      // The limit holds for the file before sealing. With 104857600 the message says 100 МБ.
      if (bytes.length > maxBytes)
        throw new Error(`Файл превышает лимит ${Math.round(maxBytes / 1024 ** 2)} МБ`)
      const sealed = await sealer.encryptBytesRawAsync(bytes, key, `${conversationId}:${messageId}`)
      // The store is told the sealed length, which is what download later counts against.
      const byteSize = sealed.ciphertext.length
      const plan = await media.prepareAttachmentUpload({
        conversationId,
        messageId,
        mediaKind,
        byteSize,
        variant,
      })
      // Needs the plan's path, so preparing stays outside: if that fails, there is nothing to
      // remove.
      try {
        await media.uploadPreparedMedia(plan, sealed.ciphertext, SEALED_TYPE)
        await media.completeMediaUpload(plan.path)
      } catch (error) {
        // Takes back what may lie there half finished. A failure to remove is swallowed, so the
        // caller hears why the upload failed.
        await media.removeExternalMedia([plan.path]).catch(() => {})
        throw error
      }
      return { path: plan.path, nonce: sealed.nonce, aad: sealed.aad }
    },

    /** The address of the readable file, when it is on this computer already. */
    async known({ fileId, attachment: { mimeType, size } }: WantedFile): Promise<string | undefined> {
      const local = cache()
      if (!local) return decrypted.get(fileId, mimeType, size)
      // A cache that can't be read counts as not having the file, and the caller may restore it.
      return (await local.media(fileId, mimeType, size).catch(() => null)) ?? undefined
    },

    // Gives an address for the readable file in one of three ways: held in memory without a cache,
    // streamed in chunks into the cache, or fetched whole and put there.
    async restore(file: WantedFile, key: Uint8Array): Promise<string> {
      const { conversationId, id, fileId, attachment, expiresAt: expires, signal, progress } = file
      // Asked once, so that the file ends up in the cache it started with even if another one is
      // opened meanwhile.
      const local = cache()
      if (!local) {
        // Handed over as a function, so the download runs only if the memory store calls for it.
        const load = async () => {
          const bytes = await download(file, key)
          const blob = new Blob([bytes as Uint8Array<ArrayBuffer>], { type: attachment.mimeType })
          return { uri: URL.createObjectURL(blob), size: bytes.length }
        }
        return decrypted.restore(fileId, attachment.mimeType, load, attachment.size)
      }
      // Whatever a message says of itself: only documents may be larger than what is held whole.
      const document = attachment.kind === 'document' && { ...attachment, id, kind: attachment.kind }
      // Without a chunk format even a document goes the whole way below, and its size limit
      // applies.
      const fileChunks = document && fileChunkFormat(document)
      if (fileChunks) {
        return downloadFile({
          cache: local,
          room: conversationId,
          id,
          attachment: { ...document, fileChunks },
          key,
          signal,
          progress,
          expires,
        })
      }
      // Read before the download: putMedia gets the epoch from when the work began, not one that
      // changed during the wait.
      const roomEpoch = local.roomEpoch(conversationId)
      const bytes = await download(file, key)
      return local.putMedia(fileId, conversationId, attachment.mimeType, bytes, { expires, roomEpoch })
    },
  }
}
