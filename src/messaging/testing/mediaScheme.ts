/*
 * Turns a media address into a Response read from the cached file, whole or in part, and into a
 * 404 when the cache can't resolve it.
 */
import { openAsBlob } from 'node:fs'

import type { Cache } from '../../../app/cache/index.ts'

/** Answers `ruvo-media:` addresses from the cache's files, as the shell does for the page. */
export async function fetchMedia(cache: Cache, url: string, init: RequestInit = {}): Promise<Response> {
  const [token, id] = new URL(url).pathname.split('/').slice(1)
  const found = await cache.resolve(token, id).catch(() => null)
  if (!found) return new Response(null, { status: 404 })
  const file = await openAsBlob(found.filePath, { type: found.mime })
  // Other forms of range get the whole file. The header's end is inclusive, so bytes=0-99 becomes
  // slice(0, 100).
  const range = /^bytes=(\d+)-(\d+)$/.exec(new Headers(init.headers).get('range') ?? '')
  const part = range ? file.slice(Number(range[1]), Number(range[2]) + 1) : file
  return new Response(init.method === 'HEAD' ? null : part.stream(), {
    status: range ? 206 : 200,
    headers: { 'content-length': String(part.size), 'content-type': found.mime },
  })
}
