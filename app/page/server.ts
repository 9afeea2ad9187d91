/*
 * Serves the files under `webRoot` over HTTP, and the page itself for paths that name no file. At
 * the start one server object is offered to `listenOnOwnPort`, which tries ports on it until one
 * is free; that port becomes part of the returned origin. For each request `resolveRequestPath`
 * picks the file or refuses, and `send` reads it and writes the answer.
 */
import { existsSync, readFileSync, statSync } from 'node:fs'
import { createServer } from 'node:http'
import type { ServerResponse } from 'node:http'
import { basename, extname, isAbsolute, join, relative, resolve } from 'node:path'
import { listenOnOwnPort } from './port.ts'

/**
 * Keys are in lower case, as the ending is lowered before the lookup. An unlisted ending is sent
 * as plain bytes, and with `nosniff` a browser won't run such a file as a script.
 */
const mimeTypes: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpeg': 'image/jpeg',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.m4a': 'audio/mp4',
  '.mp3': 'audio/mpeg',
  '.mp4': 'video/mp4',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wav': 'audio/wav',
  '.webm': 'video/webm',
  '.webp': 'image/webp',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
}

/** Serves the interface to the window, on this machine only. `dress` finishes `index.html` before it is sent. */
export async function startPageServer(options: {
  webRoot: string
  userData: string
  dress: (html: string) => string
}) {
  const { webRoot, userData, dress } = options
  if (!existsSync(join(webRoot, 'index.html')))
    throw new Error('Desktop bundle is missing. Build the interface first: npm start does.')

  const server = createServer((request, response) => {
    const file = resolveRequestPath(webRoot, request.url ?? '/')
    if (file) send(file, response)
    else response.writeHead(403).end('Forbidden')
  })

  function send(file: string, response: ServerResponse) {
    const isIndex = basename(file) === 'index.html'
    try {
      const bytes = readFileSync(file) // small files, sooner here than by way of another thread
      // Reading and dressing come before the first header, so that a failure in either can still
      // be answered with 500.
      const body = isIndex ? dress(bytes.toString()) : bytes
      // A browser may keep anything but the page for a year without asking again, so a file whose
      // content changes needs a new name. The page is never stored and leads to the new names.
      response.writeHead(200, {
        'Content-Type': mimeTypes[extname(file).toLowerCase()] ?? 'application/octet-stream',
        'Cache-Control': isIndex ? 'no-store' : 'public, max-age=31536000, immutable',
        'X-Content-Type-Options': 'nosniff',
        'Referrer-Policy': 'no-referrer',
      })
      response.end(body)
    } catch {
      response.writeHead(500).end('Could not load Talvek')
    }
  }

  // May run several times on the same server. The error listener goes away after success and after
  // failure alike, so none pile up, and the rejection carries the code by which a taken port is
  // recognised.
  const port = await listenOnOwnPort(userData, (port) => {
    const { promise, resolve, reject } = Promise.withResolvers<void>()
    server.once('error', reject)
    server.listen(port, '127.0.0.1', () => {
      server.off('error', reject)
      resolve()
    })
    return promise
  })

  return { origin: `http://127.0.0.1:${port}`, close: () => void server.close() }
}

/** The file to send: the named one, else the page itself, whose routes are no files. Nothing above `webRoot`. */
function resolveRequestPath(webRoot: string, target: string): string | undefined {
  try {
    const { pathname } = new URL(target, 'http://127.0.0.1')
    // Decoding comes before the check below, since `%2F` and `%2e` turn into slashes and dots only
    // here. Leading slashes must go, or `resolve` would take the rest as an absolute path and
    // leave `webRoot`.
    const path = decodeURIComponent(pathname).replace(/^\/+/, '')
    const file = resolve(webRoot, path || 'index.html')
    const inside = relative(webRoot, file)
    // `../secret` is caught by its dots; an absolute result appears on Windows when the file is on
    // another drive.
    if (inside.startsWith('..') || isAbsolute(inside)) return undefined
    // A folder or a missing file gives the page, so a mistyped asset is answered with 200 and
    // HTML.
    return statSync(file, { throwIfNoEntry: false })?.isFile() ? file : join(webRoot, 'index.html')
  } catch {
    return undefined // what can't be decoded, or holds what no path may hold
  }
}
