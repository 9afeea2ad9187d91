/*
 * Answers a media request in fixed steps: address, method and origin first (403), then the cache
 * lookup (404), then the range (416). What passes gets its headers and a body that `streamFile`
 * reads piece by piece, as fast as the reader takes it. An error before the response exists
 * becomes a 404; a later one can only break off the body.
 */
import { open } from 'node:fs/promises'
import type { FileHandle } from 'node:fs/promises'
import type { Cache } from '../cache/index.ts'
import { parseMediaAddress } from './address.ts'
import { parseRange } from './range.ts'
import type { Range } from './range.ts'

const PIECE = 1024 * 1024

/** Answers `ruvo-media:` addresses with the cached file, or the part of it that a player asks for. */
export function createMediaHandler(options: {
  resolve: Cache['resolve']
  isTrustedOrigin: (url: string) => boolean
}) {
  return async (request: Request): Promise<Response> => {
    try {
      const address = parseMediaAddress(request.url)
      const origin = request.headers.get('origin')
      const method = request.method === 'GET' || request.method === 'HEAD'
      // A request without an `Origin` header passes; one that names an origin must name a trusted
      // one.
      if (!address || !method || (origin !== null && !options.isTrustedOrigin(origin)))
        return new Response(null, { status: 403 })

      const media = await options.resolve(address.token, address.id)
      if (!media) return new Response(null, { status: 404 })

      const wanted = request.headers.get('range')
      // Both ends are included, so 10 bytes are 0 to 9, and the length below is last - first + 1.
      const range = wanted === null ? { first: 0, last: media.size - 1 } : parseRange(wanted, media.size)
      if (!range) return new Response(null, { status: 416 })

      const headers = new Headers({
        'Content-Type': media.mime,
        'Content-Length': String(range.last - range.first + 1),
        'Accept-Ranges': 'bytes',
        'Cache-Control': 'no-store',
        'Access-Control-Allow-Origin': '*',
        'X-Content-Type-Options': 'nosniff',
        'Content-Security-Policy': "sandbox; default-src 'none'",
      })
      if (wanted !== null) headers.set('Content-Range', `bytes ${range.first}-${range.last}/${media.size}`)
      const body = request.method === 'HEAD' ? null : streamFile(media.filePath, range)
      return new Response(body, { status: wanted === null ? 200 : 206, headers })
    } catch {
      return new Response(null, { status: 404 })
    }
  }
}

/** Opened with the first piece that somebody takes, so an answer nobody reads leaves no file open. */
function streamFile(path: string, { first, last }: Range) {
  let file: FileHandle | undefined
  let position = first
  return new ReadableStream<Uint8Array>(
    {
      async pull(controller) {
        // Later pulls reuse the handle. If opening fails, the rejected pull breaks the stream and
        // there is nothing to close.
        file ??= await open(path)
        try {
          const length = Math.min(PIECE, last + 1 - position)
          // The buffer has memory of its own, outside Node's shared pool, because it is given away
          // to the reader. Its old content can't get out: a read that doesn't fill it throws.
          const { bytesRead, buffer } = await file.read(Buffer.allocUnsafeSlow(length), 0, length, position)
          if (bytesRead < length) throw new Error('cache_file_invalid')
          controller.enqueue(buffer)
          position += length
          // More is to come, so the file stays open; the last piece and an error both go on to the
          // closing below.
          if (position <= last) return
          controller.close()
        } catch (error) {
          controller.error(error)
        }
        await file.close()
      },
      cancel: () => file?.close(),
    },
    { highWaterMark: 0 },
  )
}
