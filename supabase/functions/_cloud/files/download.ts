/*
 * Streams a stored file, or the range asked for, to an actor allowed to read it. `readableFile`
 * decides first and supplies the record; `serveBytes` then calls back with a start and end, and
 * `bytesOf` fetches the parts covering them, one per pull.
 */
import type { MediaStore, Platform } from '../../_platform/platform.ts'
import { serveBytes } from '../../_platform/ranges.ts'
import type { Actor } from '../method.ts'
import { readableFile } from '../methods/files.ts'
import { PART_BYTES } from './form.ts'

/** The type is what its sender called it: readers are told not to guess another. */
export async function download(
  { query, media }: Pick<Platform, 'query' | 'media'>,
  me: Actor,
  id: string,
  request: Request,
): Promise<Response> {
  const file = await readableFile({ me, query }, id)
  return serveBytes(request, {
    size: file.byte_size,
    read: (start, end) => bytesOf(media, `${file.owner_id}/${file.id}`, start, end),
    // asked anew each time: who may read it changes
    headers: { 'Content-Type': file.mime_type, 'Cache-Control': 'private, no-cache' },
  })
}

function bytesOf(media: MediaStore, path: string, start: number, end: number) {
  let at = start
  return new ReadableStream<Uint8Array>({
    async pull(stream) {
      const part = Math.floor(at / PART_BYTES)
      const before = part * PART_BYTES
      const bytes = await media.read(path, part)
      if (!bytes) throw new Error('A part of this file is missing.')
      // `end` is included, hence the 1. Bytes 5,000,000 to 9,000,000 start in part 1 at offset
      // 805,696 and finish in part 2, cut before offset 611,393.
      stream.enqueue(bytes.subarray(at - before, end + 1 - before))
      at = before + PART_BYTES
      if (at > end) stream.close()
    },
  })
}
