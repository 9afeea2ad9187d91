/*
 * Serves file parts over HTTP and gives the rest of the service a `MediaStore` over the same
 * folder. A caller gets addresses from `media`, and the page then sends or fetches each part
 * through `app`, where the signature is checked before any content moves. Server code can also
 * read and write parts directly, without an address.
 */
import type { IncomingMessage } from 'node:http'
import { Readable } from 'node:stream'
import { Hono } from 'hono'
import type { MediaStore } from '../../../../supabase/functions/_platform/platform.ts'
import { serveBytes } from '../../../../supabase/functions/_platform/ranges.ts'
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
    // Without this header the size is NaN, which fits no address signed for a real size. The store
    // later compares the bytes that came with this same number.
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
    // The size on disk is part of what was signed, so it is needed before the check. A missing
    // part has size -1 and is answered with 403, like a wrong signature.
    const size = await store.size(path, part)
    if (!addresses.isGood('GET', path, part, size, query)) {
      return context.text('Forbidden', 403)
    }
    return serveBytes(context.req.raw, {
      size,
      // `end` goes to `createReadStream`, which includes that byte: 0 to 99 are 100 bytes.
      read: (start, end) => Readable.toWeb(store.read(path, part, { start, end })) as ReadableStream,
      headers: {
        'Content-Type': path.endsWith('.jpg') ? 'image/jpeg' : 'application/octet-stream',
        'Cache-Control': 'private, max-age=86400, immutable',
      },
    })
  })

  const media: MediaStore = {
    uploadUrls: async (file) => addresses.ofParts('PUT', file),
    downloadUrls: async (files) => files.map((file) => addresses.ofParts('GET', file)),
    sizes: (path) => store.sizes(path),
    // Wrapped in a list so that the bytes travel as one chunk.
    write: (path, part, bytes) => store.write(path, part, bytes.length, Readable.from([bytes])),
    read: (path, part) => store.readPart(path, part),
    remove: (paths) => store.remove(paths),
  }
  return { app, media }
}

/** `/media/v1/<path>/<part>` */
function locate(address: string) {
  // The last number is the part: `/media/v1/profiles/a/b.jpg/2` gives `profiles/a/b.jpg` and 2.
  // Any other shape gives an empty path, which the store's pattern doesn't match.
  const { pathname, searchParams: query } = new URL(address)
  const [, path = '', part = ''] = /^\/media\/v1\/(.+)\/(\d+)$/.exec(pathname) ?? []
  return { path, part: Number(part), query }
}
