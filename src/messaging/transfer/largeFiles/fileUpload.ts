import { statusOf } from '../../../service/errors.ts'
import { digestOf, toBase64, type Sealer } from '../../crypto/index.ts'
import type { Attachment } from '../../types.ts'
import {
  encryptedFileSize,
  FILE_CHUNK_BYTES,
  FILE_CHUNK_TAG_BYTES,
  fileChunkCount,
  validFileSize,
} from './fileChunks.ts'
import { encryptFileChunk, newFileUpload, plainChunkSize } from './fileSealing.ts'
import type { FileUploadState, MediaService, OpenFileSource } from '../types.ts'

/** Signed addresses live an hour; a slow line needs fresh ones before. */
const PLAN_MS = 12 * 60_000

export type FileUpload = {
  attachment: Attachment
  state: FileUploadState
  /** Throws when the upload must stop. */
  current: () => void
  /** Keeps the state, so that a later attempt goes on from there. */
  save: (state: FileUploadState) => Promise<void>
  room: string
  id: string
  key: Uint8Array
}

/** Sends a document chunk by chunk; what has arrived is never sent again. Gives the finished state. */
export const createFileUploads =
  ({
    media,
    openSource,
    sealer,
    now,
  }: {
    media: MediaService
    openSource: OpenFileSource
    sealer: Sealer
    now: () => number
  }) =>
  async ({
    attachment,
    state: begun,
    current,
    save,
    room,
    id,
    key,
  }: FileUpload): Promise<FileUploadState> => {
    const { localUri, size } = attachment
    if (!localUri || !validFileSize(size)) throw new Error('file_source_unavailable')
    if (begun.uploaded) return begun
    let state = begun
    const keep = async (change: Partial<FileUploadState>) => {
      current()
      state = { ...state, ...change }
      await save(state)
    }

    /** Under a nonce of its own: what was sealed before can't be compared any more. */
    const startAnew = () => keep({ ...newFileUpload(room, id, size), sealing: undefined })

    const source = await openSource(localUri)
    try {
      if (source.size !== size) throw new Error('file_source_changed')
      const chunks = fileChunkCount(size)
      const prepare = async () => {
        current()
        const plan = await media.prepareAttachmentUpload({
          conversationId: room,
          messageId: id,
          mediaKind: 'document',
          byteSize: encryptedFileSize(size),
          fileChunks: 1,
        })
        const fits =
          plan.chunkSize === FILE_CHUNK_BYTES + FILE_CHUNK_TAG_BYTES && plan.uploadUrls.length === chunks
        if (!fits) throw new Error('file_plan_invalid')
        if (state.path && state.path !== plan.path) throw new Error('file_path_changed')
        return { ...plan, at: now() }
      }

      let plan = await prepare()
      await keep({ path: plan.path })
      while (state.next < chunks) {
        const index = state.next
        if (now() - plan.at > PLAN_MS) plan = await prepare()
        const plain = await source.read(index * FILE_CHUNK_BYTES, plainChunkSize(size, index))
        const digest = toBase64(await digestOf(plain))
        if (state.sealing && state.sealing !== digest) {
          await startAnew()
          throw new Error('file_source_changed')
        }
        if (!state.sealing) await keep({ sealing: digest })
        const seal = { ...state, attachmentId: `${room}:${id}`, size }
        const sealed = await encryptFileChunk(sealer, plain, key, seal, index)
        current()
        await media.uploadMediaPart(plan.uploadUrls[index], sealed)
        await keep({ next: index + 1, sealing: undefined })
      }
      try {
        await media.completeMediaUpload(plan.path)
      } catch (error) {
        // The service misses a part, as after a long time away: everything is sent once more.
        if (statusOf(error) === 409) await startAnew()
        throw error
      }
      await keep({ uploaded: true })
      return state
    } finally {
      source.close()
    }
  }
