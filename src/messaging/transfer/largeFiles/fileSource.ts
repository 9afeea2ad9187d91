import { FILE_CHUNK_BYTES, validFileSize } from './fileChunks.ts'
import type { FileSource, OpenFileSource } from '../types.ts'

/** How much is copied at once, so that nobody feels it. */
export const COPY_BYTES = 1024 ** 2

/** Reads files by ranges of their address, so that not even a blob is ever copied whole. */
export const createFileSources =
  ({ fetch }: { fetch: typeof globalThis.fetch }): OpenFileSource =>
  async (url) => {
    const isBlob = url.startsWith('blob:')
    if (!isBlob && !url.startsWith('ruvo-media:')) throw new Error('file_source_invalid')

    // A blob answers nothing but GET; its body is left unread.
    const head = await fetch(url, isBlob ? {} : { method: 'HEAD' }).catch(() => null)
    await head?.body?.cancel()
    const size = Number(head?.headers.get('content-length') ?? NaN)
    if (!head?.ok || !validFileSize(size)) throw new Error('file_source_unavailable')

    let closed = false
    return {
      size,
      async read(offset, length) {
        const fits =
          Number.isSafeInteger(offset) &&
          Number.isSafeInteger(length) &&
          offset >= 0 &&
          length >= 1 &&
          length <= FILE_CHUNK_BYTES &&
          offset + length <= size
        if (!fits || closed) throw new Error('file_range_invalid')
        const answer = await fetch(url, { headers: { Range: `bytes=${offset}-${offset + length - 1}` } })
        const bytes = answer.status === 206 ? new Uint8Array(await answer.arrayBuffer()) : undefined
        if (bytes?.length !== length) throw new Error('file_read_incomplete')
        return bytes
      },
      close() {
        closed = true
      },
    }
  }

export async function* readFileChunks(source: FileSource, chunkBytes = FILE_CHUNK_BYTES) {
  for (let at = 0; at < source.size; at += chunkBytes)
    yield await source.read(at, Math.min(chunkBytes, source.size - at))
}
