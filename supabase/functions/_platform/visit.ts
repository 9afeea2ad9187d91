import type { IncomingMessage } from 'node:http'
import { request } from 'node:https'
import { isIP } from 'node:net'
import { locate, resolveName, type Resolve } from './locate.ts'

// Reads a stranger's address for somebody else, checked anew at every redirect.

export type Visited = { url: URL; type: string; bytes: Uint8Array; complete: boolean }

export type Network = {
  resolve: Resolve
  connect: (url: URL, address: string, accept: string, signal: AbortSignal) => Promise<IncomingMessage>
}

export const internet: Network = {
  resolve: resolveName,
  connect(url, address, accept, signal) {
    return new Promise((answer, fail) => {
      const headers = {
        Host: url.host,
        Accept: accept,
        'Accept-Encoding': 'identity',
        'Accept-Language': 'ru,en;q=0.8',
        'User-Agent': 'Mozilla/5.0 (compatible; TalvekPreview/1.0)',
      }
      const path = url.pathname + url.search
      const servername = isIP(url.hostname) ? undefined : url.hostname
      request({ host: address, port: url.port || 443, servername, path, headers, signal }, answer)
        .on('error', fail)
        .end()
    })
  },
}

export function createVisit({ resolve, connect }: Network = internet) {
  return async function visit(
    start: string,
    {
      accept,
      most,
      signal,
      redirects = 5,
    }: { accept: string; most: number; signal: AbortSignal; redirects?: number },
  ): Promise<Visited | undefined> {
    let url = new URL(start)
    for (let step = 0; step <= redirects; step++) {
      const address = await locate(url, resolve)
      signal.throwIfAborted()
      const response = await connect(url, address, accept, signal)
      const status = response.statusCode ?? 0
      const next = response.headers.location
      if (status >= 300 && status < 400 && next) {
        response.destroy()
        url = new URL(next, url)
        continue
      }
      if (status !== 200) {
        response.destroy()
        return undefined
      }
      return { url, type: response.headers['content-type'] ?? '', ...(await read(response, most)) }
    }
    return undefined
  }
}

async function read(response: IncomingMessage, most: number) {
  const parts: Buffer[] = []
  let length = 0
  for await (const part of response as AsyncIterable<Buffer>) {
    parts.push(part)
    length += part.length
    if (length > most) break // leaving the loop closes the connection
  }
  return { bytes: new Uint8Array(Buffer.concat(parts).subarray(0, most)), complete: length <= most }
}
