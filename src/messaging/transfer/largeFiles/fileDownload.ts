import type { LocalCache } from '../../cache/index.ts'
import type { Sealer } from '../../crypto/index.ts'
import { validFileChunks } from '../../payloads/index.ts'
import type { Attachment } from '../../types.ts'
import { encryptedFileSize, FILE_CHUNK_TAG_BYTES, fileChunkCount, validFileSize } from './fileChunks.ts'
import { decryptFileChunk, plainChunkSize } from './fileSealing.ts'
import type { MediaService } from '../types.ts'

/** Signed addresses live 15 minutes. */
const URLS_MS = 3 * 60_000

export type FileDownload = {
  cache: LocalCache
  room: string
  id: string
  attachment: Attachment
  key: Uint8Array
  /** Aborted when nobody wants the file any more. */
  signal?: AbortSignal
  progress?: (bytes: number, total: number) => void
  expires?: string
}

/** Fetches a document chunk by chunk into the cache. Gives the address of the readable file. */
export const createFileDownloads =
  ({
    media,
    fetch,
    sealer,
    now,
  }: {
    media: MediaService
    fetch: typeof globalThis.fetch
    sealer: Sealer
    now: () => number
  }) =>
  async ({ cache, room, id, attachment, key, signal, progress, expires }: FileDownload): Promise<string> => {
    const { size, fileChunks, encryptedPath, encryptedNonce, encryptedAad, mimeType } = attachment
    const complete = encryptedPath && encryptedNonce && encryptedAad
    if (!complete || !validFileSize(size) || !validFileChunks(fileChunks))
      throw new Error('file_metadata_invalid')
    const roomEpoch = cache.roomEpoch(room)

    const askUrls = async () => {
      const found = (await media.getMediaDownloads([encryptedPath])).get(encryptedPath)
      if (found?.byteSize !== encryptedFileSize(size) || found.urls.length !== fileChunkCount(size))
        throw new Error('file_plan_invalid')
      return { urls: found.urls, at: now() }
    }
    const current = () => {
      signal?.throwIfAborted()
      cache.check()
    }
    const seal = { nonce: encryptedNonce, aad: encryptedAad, attachmentId: `${room}:${id}`, size }
    // Before any room is made for it: a message may claim any size.
    let plan = await askUrls()

    async function* chunks() {
      let done = 0
      for (let index = 0; index < plan.urls.length; index += 1) {
        current()
        if (now() - plan.at > URLS_MS) plan = await askUrls()
        const length = plainChunkSize(size!, index) + FILE_CHUNK_TAG_BYTES
        const sealed = await fetchExactly(fetch, plan.urls[index], length, signal)
        current()
        const plain = await decryptFileChunk(sealer, sealed, key, seal, index)
        yield plain
        done += plain.length
        progress?.(done, size!)
      }
    }
    current()
    return cache.putMediaStream(id, room, mimeType, size, chunks(), { expires, roomEpoch })
  }

/** A body of another length is refused as soon as that shows: it could be endless. */
async function fetchExactly(
  fetch: typeof globalThis.fetch,
  url: string,
  length: number,
  signal: AbortSignal | undefined,
): Promise<Uint8Array> {
  const answer = await fetch(url, { signal })
  if (!answer.ok || !answer.body) throw new Error('file_download_failed')
  const bytes = new Uint8Array(length)
  let at = 0
  for await (const piece of answer.body) {
    if (at + piece.length > length) throw new Error('file_chunk_incomplete') // leaving the loop ends the request
    bytes.set(piece, at)
    at += piece.length
  }
  if (at !== length) throw new Error('file_chunk_incomplete')
  return bytes
}
