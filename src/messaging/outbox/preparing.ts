import type { LocalCache } from '../cache/index.ts'
import { encryptMessage, TAG_BYTES, type Sealer } from '../crypto/index.ts'
import { serializeAttachmentPayload, serializeTextPayload } from '../payloads/index.ts'
import {
  COPY_BYTES,
  newFileUpload,
  readFileChunks,
  type FileUpload,
  type FileUploadState,
  type MediaService,
  type OpenFileSource,
} from '../transfer/index.ts'
import type { EncryptedEnvelope, Message } from '../types.ts'
import type { OutboxItem } from './types.ts'

export type Preparation = {
  cache: LocalCache
  key: Uint8Array
  /** Throws when the message must not be sent any more, or not now. */
  current: () => void
  /** Stores a finished step; the next one begins after that. */
  save: (item: OutboxItem) => Promise<void>
  /** The service answers, and the file is on its way. */
  uploading: (message: Message, fraction?: number) => void
}

/** Brings one message to the point where only its row is missing at the service. */
export function createPreparing({
  openSource,
  media,
  uploadFile,
  sealer,
}: {
  openSource: OpenFileSource
  media: MediaService
  uploadFile: (upload: FileUpload) => Promise<FileUploadState>
  sealer: Sealer
}) {
  /** The readable copy; it is needed until the sealed file lies at the service. */
  async function originalOf(cache: LocalCache, { id, attachment }: Message) {
    const uri = await cache.media(id, attachment!.mimeType, attachment!.size)
    if (!uri) throw new OriginalMissingError()
    return uri
  }

  async function uploadChunked(item: OutboxItem, { cache, key, current, save, uploading }: Preparation) {
    const { message } = item
    const { id, conversationId } = message
    const attachment = message.attachment!
    let state = item.chunkedFile
    if (!state) {
      state = newFileUpload(conversationId, id, attachment.size!)
      await save({ ...item, chunkedFile: state })
    }
    if (state.uploaded) return { ...item, chunkedFile: state }
    const localUri = await originalOf(cache, message)
    const tell = ({ next }: FileUploadState) =>
      uploading(message, Math.min(1, (next * attachment.fileChunks!.chunkSize) / attachment.size!))
    tell(state)
    const chunkedFile = await uploadFile({
      attachment: { ...attachment, localUri },
      state,
      current,
      async save(next) {
        await save({ ...item, chunkedFile: next })
        tell(next)
      },
      room: conversationId,
      id,
      key,
    })
    return { ...item, chunkedFile }
  }

  async function uploadWhole(begun: OutboxItem, { cache, key, current, save, uploading }: Preparation) {
    if (begun.file) return begun
    const { id, conversationId, attachment } = begun.message
    const text = await readWithRoom(await originalOf(cache, begun.message))
    const seal = await sealer.encryptFileInPlace(text, key, `${conversationId}:${id}`)
    current()
    const plan = await media.prepareAttachmentUpload({
      conversationId,
      messageId: id,
      mediaKind: attachment!.kind,
      byteSize: text.length,
    })
    current()
    uploading(begun.message)
    await media.uploadPreparedMedia(plan, text, 'application/octet-stream')
    current()
    await media.completeMediaUpload(plan.path)
    const item = { ...begun, file: { ...seal, path: plan.path } }
    await save(item)
    return item
  }

  /** A whole file, and behind it the room that sealing needs. */
  async function readWithRoom(uri: string) {
    const source = await openSource(uri)
    const text = new Uint8Array(source.size + TAG_BYTES)
    let at = 0
    for await (const chunk of readFileChunks(source, COPY_BYTES)) {
      text.set(chunk, at)
      at += chunk.length
    }
    return text
  }

  return async (begun: OutboxItem, preparation: Preparation): Promise<SealedItem> => {
    const { attachment } = begun.message
    const item = !attachment
      ? begun
      : attachment.fileChunks
        ? await uploadChunked(begun, preparation)
        : await uploadWhole(begun, preparation)
    if (item.envelope) return item as SealedItem
    const sealed = { ...item, envelope: sealPayload(item.message, preparation.key) }
    await preparation.save(sealed)
    return sealed
  }
}

export type SealedItem = OutboxItem & { envelope: EncryptedEnvelope }

/** The file was never uploaded, and its copy here is gone: this message can't be sent any more. */
export class OriginalMissingError extends Error {
  constructor() {
    super('outbox_original_missing')
  }
}

export function sealPayload(
  { id, conversationId, plaintext, attachment, forwardedFrom }: Message,
  key: Uint8Array,
) {
  const payload = attachment
    ? serializeAttachmentPayload(attachment, forwardedFrom)
    : serializeTextPayload(plaintext, forwardedFrom)
  return encryptMessage(payload, key, { conversationId, messageId: id })
}
