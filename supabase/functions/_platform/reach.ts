import { request } from 'node:https'
import { isIP } from 'node:net'
import { Readable } from 'node:stream'
import { locate, locateHost, type Resolve, resolveName } from './locate.ts'
import type { Platform } from './platform.ts'

export type Reach = (address: string | URL, asked?: Asked) => Promise<Response>
type Asked = { method?: string; headers?: HeadersInit; body?: string; signal?: AbortSignal | null }

/**
 * `fetch` for addresses that people named: public ones over https alone, connected to by the number that was checked.
 * A redirect is an answer like any other, and followed by nobody.
 */
export function createReach(resolve?: Resolve): Reach {
  return async function reach(address, asked = {}) {
    const url = new URL(address)
    const host = await locate(url, resolve)
    const { method = 'GET', body, signal } = asked
    signal?.throwIfAborted()
    const headers = new Headers(asked.headers)
    headers.set('Host', url.host)
    headers.set('Accept-Encoding', 'identity')
    if (body !== undefined) headers.set('Content-Length', String(new TextEncoder().encode(body).length))
    return new Promise((answer, fail) => {
      request(
        {
          host,
          port: url.port || 443,
          servername: isIP(url.hostname) ? undefined : url.hostname,
          path: url.pathname + url.search,
          method,
          headers: Object.fromEntries(headers),
          signal: signal ?? undefined,
        },
        (incoming) => {
          const { statusCode: status = 502 } = incoming
          const empty = [204, 205, 304].includes(status)
          if (empty) incoming.resume()
          const stream = empty ? null : (Readable.toWeb(incoming) as ReadableStream)
          const received = Object.entries(incoming.headers).flatMap(([name, value]) =>
            [value ?? []].flat().map((one): [string, string] => [name, one]),
          )
          answer(new Response(stream, { status, headers: received }))
        },
      )
        .on('error', fail)
        .end(body)
    })
  }
}

const toInternet = createReach()
const toAnywhere: Reach = (address, asked) => fetch(address, { ...asked, redirect: 'manual' })

/** Development may admit addresses of its own machine, `http` too: `TALVEK_LOCAL_ADDRESSES=1`. */
export const reachOf = ({ setting }: Pick<Platform, 'setting'>): Reach =>
  setting('TALVEK_LOCAL_ADDRESSES') ? toAnywhere : toInternet

/** The number of a server that somebody named, to be connected to by it. */
export async function numberOf({ setting }: Pick<Platform, 'setting'>, host: string): Promise<string> {
  return setting('TALVEK_LOCAL_ADDRESSES') ? (await resolveName(host))[0] : locateHost(host)
}
