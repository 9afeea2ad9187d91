import type { IncomingMessage } from 'node:http'
import { Readable } from 'node:stream'
import { Hono } from 'hono'
import type { MediaStore } from '../../../../supabase/functions/_platform/platform.ts'
import { createAddresses } from './addresses.ts'
import { createStore, WrongSize } from './store.ts'

/** Files by signed address; who gets an address is decided where they are handed out. */
export async function createMedia({
  directory,
  secret,
  url,
}: {
  directory: string
  secret: string
  url: () => string
}) {
  const store = await createStore(directory)
  const addresses = createAddresses({ secret, url })
  const app = new Hono<{ Bindings: { incoming: IncomingMessage } }>()

  app.put('/*', async (context) => {
    const { path, part, query } = locate(context.req.url)
    const size = Number(context.req.header('content-length'))
    if (!addresses.isGood('PUT', path, part, size, query)) {
      return context.text('Forbidden', 403)
    }
    try {
      await store.write(path, part, size, context.env.incoming)
    } catch (error) {
      if (error instanceof WrongSize) return context.text('Incomplete', 408)
      throw error
    }
    return context.body(null, 200)
  })

  app.get('/*', async (context) => {
    const { path, part, query } = locate(context.req.url)
    const size = await store.size(path, part)
    if (!addresses.isGood('GET', path, part, size, query)) {
      return context.text('Forbidden', 403)
    }
    const range = /^bytes=(\d*)-(\d*)$/.exec(context.req.header('range') ?? '')
    const [start, end] = range ? bounds(range[1], range[2], size) : [0, size - 1]
    if (start > end) return context.body(null, 416, { 'Content-Range': `bytes */${size}` })
    const headers: Record<string, string> = {
      'Content-Type': path.endsWith('.jpg') ? 'image/jpeg' : 'application/octet-stream',
      'Content-Length': String(end - start + 1),
      'Accept-Ranges': 'bytes',
      'Cache-Control': 'private, max-age=86400, immutable',
      'X-Content-Type-Options': 'nosniff',
    }
    if (context.req.method === 'HEAD') return context.body(null, 200, headers)
    if (range) headers['Content-Range'] = `bytes ${start}-${end}/${size}`
    const bytes = Readable.toWeb(store.read(path, part, { start, end })) as ReadableStream
    return new Response(bytes, { status: range ? 206 : 200, headers })
  })

  const media: MediaStore = {
    uploadUrls: async (file) => addresses.ofParts('PUT', file),
    downloadUrls: async (files) => files.map((file) => addresses.ofParts('GET', file)),
    sizes: (path) => store.sizes(path),
    write: (path, part, bytes) => store.write(path, part, bytes.length, Readable.from([bytes])),
    read: (path, part) => store.readPart(path, part),
    remove: (paths) => store.remove(paths),
  }
  return { app, media }
}

/** `/media/v1/<path>/<part>` */
function locate(address: string) {
  const { pathname, searchParams: query } = new URL(address)
  const [, path = '', part = ''] = /^\/media\/v1\/(.+)\/(\d+)$/.exec(pathname) ?? []
  return { path, part: Number(part), query }
}

/** `500-`, `0-499` or `-500`, the last of them counted from the end. */
function bounds(first: string, last: string, size: number): [number, number] {
  if (!first) return last ? [Math.max(0, size - Number(last)), size - 1] : [1, 0]
  return [Number(first), last ? Math.min(Number(last), size - 1) : size - 1]
}
