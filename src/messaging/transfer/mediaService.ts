/*
 * Talks to one backend function about sealed media, while the bytes themselves go to signed
 * addresses through `uploadPart`. Calls to the backend run through `ask`, which puts a deadline on
 * them and turns an error answer into a throw. An attachment takes three steps in order: prepare a
 * plan, put its parts, then complete the upload by the plan's path. Requests that name many paths
 * are split by `inSlices`. Nothing is remembered between calls.
 */
import type { SupabaseClient } from '@supabase/supabase-js'

import { withRequestDeadline } from '../../service/deadlines.ts'
import { edgeFunctions } from '../backend/names.ts'
import { FILE_CHUNK_BYTES, FILE_MAX_BYTES } from './largeFiles/fileChunks.ts'
import { uploadPart } from './partUpload.ts'
import type { MediaDownload, MediaService, MediaUploadPlan } from './types.ts'

const UPLOADS_AT_ONCE = 3
const PATHS_PER_REQUEST = 100
const DOCUMENT_BYTES = 1024 ** 2

type Capabilities = {
  version?: number
  file?: { maxBytes?: number; chunkVersion?: number; chunkSize?: number }
  document?: { maxBytes?: number }
}

/** Where sealed files lie. It hands out signed addresses; the bytes go there directly. */
export function createMediaService({
  backend,
  fetch,
}: {
  backend: SupabaseClient | null
  fetch: typeof globalThis.fetch
}): MediaService {
  // A null backend makes each call reject rather than `createMediaService` itself, so the service
  // can be built without one. An error with an empty message is replaced, so that callers get some
  // text.
  async function ask<T>(action: string, fields: object = {}): Promise<T> {
    if (!backend) throw new Error('Media service is unavailable')
    const { data, error } = await withRequestDeadline((signal) =>
      backend.functions.invoke<T>(edgeFunctions.media, { body: { action, ...fields }, signal }),
    )
    if (error) throw error.message ? error : new Error('Media service is unavailable')
    return data as T
  }

  // A failure of any kind becomes an empty answer, so both availability checks say false instead
  // of rejecting.
  const capabilities = () => ask<Capabilities>('capabilities').catch((): Capabilities => ({}))

  // Undefined and empty paths are dropped and duplicates asked once: 250 distinct paths give
  // slices of 100, 100 and 50. With nothing left there is no slice, and so no request.
  function inSlices(paths: readonly (string | undefined)[]): string[][] {
    const distinct = [...new Set(paths.filter((path) => path !== undefined && path !== ''))] as string[]
    const slices: string[][] = []
    for (let at = 0; at < distinct.length; at += PATHS_PER_REQUEST)
      slices.push(distinct.slice(at, at + PATHS_PER_REQUEST))
    return slices
  }

  return {
    async fileAttachmentsAvailable() {
      const { file } = await capabilities()
      // Equality, not "at least": a service with another chunk size or limit counts as not
      // supporting chunked files.
      return (
        file?.maxBytes === FILE_MAX_BYTES && file.chunkVersion === 1 && file.chunkSize === FILE_CHUNK_BYTES
      )
    },
    async documentAttachmentsAvailable() {
      const { version, document } = await capabilities()
      return version === 1 && document?.maxBytes === DOCUMENT_BYTES
    },

    prepareAttachmentUpload: (upload) =>
      ask<MediaUploadPlan>('prepare-upload', {
        scope: 'attachment',
        contentType: 'application/octet-stream',
        ...upload,
      }),
    prepareAvatarUpload: (upload) => ask<MediaUploadPlan>('prepare-upload', upload),
    async completeMediaUpload(path) {
      await ask('complete-upload', { path })
    },

    async uploadPreparedMedia({ uploadUrls, chunkSize }, bytes, contentType) {
      // Without a `chunkSize` everything is one part. With 10 bytes and a size of 4 the plan needs
      // three addresses, for 4, 4 and 2 bytes.
      const size = chunkSize ?? bytes.length
      if (uploadUrls.length !== Math.max(1, Math.ceil(bytes.length / size)))
        throw new Error('Invalid media upload plan')
      // Shared by the lanes. No `await` stands between reading and raising it, so no two lanes
      // take the same part.
      let next = 0
      const lane = async () => {
        while (next < uploadUrls.length) {
          const index = next++
          const part = bytes.subarray(index * size, (index + 1) * size)
          try {
            await uploadPart(fetch, uploadUrls[index], part, contentType)
          } catch (error) {
            next = uploadUrls.length // the others finish their part and stop
            throw error
          }
        }
      }
      // Waits for every lane even after a failure, so that no part is still being sent when the
      // caller hears of it.
      const lanes = await Promise.allSettled(Array.from({ length: UPLOADS_AT_ONCE }, lane))
      const failed = lanes.find((result) => result.status === 'rejected')
      if (failed) throw failed.reason
    },
    uploadMediaPart: (url, bytes) => uploadPart(fetch, url, bytes, 'application/octet-stream'),

    async getMediaDownloads(paths) {
      const downloads = new Map<string, MediaDownload>()
      for (const slice of inSlices(paths)) {
        // A failing slice rejects the whole call. A path that the answer leaves out is simply
        // absent from the map.
        const { items } = await ask<{ items: MediaDownload[] }>('download', { paths: slice, fileChunks: 1 })
        for (const item of items) downloads.set(item.path, item)
      }
      return downloads
    },
    async removeExternalMedia(paths) {
      for (const slice of inSlices(paths)) await ask('delete', { paths: slice })
    },
  }
}
