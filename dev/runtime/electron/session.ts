// `session` and `protocol`: what the shell decides about permissions, request headers and its own media scheme.
import type { IncomingMessage, ServerResponse } from 'node:http'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { Loopback } from '../chromium/loopback.ts'

type PermissionCheck = Parameters<Electron.Session['setPermissionCheckHandler']>[0]
type PermissionRequest = Parameters<Electron.Session['setPermissionRequestHandler']>[0]
type MediaHandler = (request: Request) => Response | Promise<Response>
type Headers = Record<string, string>
type HeaderListener = (details: never, callback: (response: { requestHeaders?: Headers }) => void) => void
export type BrowserSession = ReturnType<typeof createSession>

export function createSession({ loopback }: { loopback: Loopback }) {
  const media = new Map<string, MediaHandler>()
  const ruleListeners: (() => void)[] = []
  let check: PermissionCheck = null
  let request: PermissionRequest = null
  let headerRule: { urls: string[]; listener: HeaderListener } | undefined

  const mediaAddress = loopback.open(async (rest, incoming, response) => {
    const url = decodeURIComponent(rest)
    const handler = media.get(url.slice(0, url.indexOf(':')))
    if (handler) await serve(handler, url, incoming, response)
    else response.writeHead(404).end()
  })

  const defaultSession = {
    setPermissionCheckHandler: (handler: PermissionCheck) => void (check = handler),
    setPermissionRequestHandler: (handler: PermissionRequest) => void (request = handler),
    webRequest: {
      onBeforeSendHeaders({ urls }: { urls: string[] }, listener: HeaderListener) {
        headerRule = { urls, listener }
        for (const changed of ruleListeners) changed()
      },
    },
  }

  return {
    session: { defaultSession },
    protocol: {
      registerSchemesAsPrivileged: () => {},
      handle: (scheme, handler) => void media.set(scheme, handler),
    } satisfies Pick<Electron.Protocol, 'registerSchemesAsPrivileged' | 'handle'>,

    /** From each scheme of the shell to the address where its content is served. */
    async mediaAddresses() {
      const address = await mediaAddress
      return Object.fromEntries([...media.keys()].map((scheme) => [`${scheme}:`, address]))
    },

    /** The requests whose headers the shell wants to see. */
    headerUrls: () => headerRule?.urls ?? [],
    onHeaderRule: (listener: () => void) => void ruleListeners.push(listener),
    /** The headers that the shell puts in place of the request's; it must answer at once. */
    changedHeaders(details: { url: string; requestHeaders: Headers; [fact: string]: unknown }) {
      let changed: Headers | undefined
      if (headerRule?.urls.some((pattern) => matches(pattern, details.url)))
        headerRule.listener(details as never, ({ requestHeaders }) => (changed = requestHeaders))
      return changed
    },

    /** Whether a page or a frame may use something: the shell's check and its request handler must both agree. */
    isPermitted(page: object, permission: string, url: string, isMainFrame: boolean): boolean {
      const details = { isMainFrame, requestingUrl: url, mediaTypes: ['audio', 'video'] }
      const asked = [page, permission] as [never, never]
      let allowed = check?.(...asked, `${new URL(url).origin}/`, details) ?? true
      if (allowed) request?.(...asked, (answer) => (allowed = answer), details)
      return allowed
    },
  }
}

async function serve(
  handler: MediaHandler,
  url: string,
  incoming: IncomingMessage,
  response: ServerResponse,
) {
  if (incoming.method === 'OPTIONS') {
    response
      .writeHead(204, { 'access-control-allow-origin': '*', 'access-control-allow-headers': 'range' })
      .end()
    return
  }
  const { host: _host, connection: _connection, ...headers } = incoming.headers as Headers
  const answer = await handler(new Request(url, { method: incoming.method, headers }))
  response.writeHead(answer.status, Object.fromEntries(answer.headers))
  // A player that seeks drops its request in the middle.
  if (answer.body && incoming.method !== 'HEAD')
    await pipeline(Readable.fromWeb(answer.body as never), response).catch(() => response.destroy())
  else response.end()
}

function matches(pattern: string, url: string) {
  const literal = pattern.split('*').map((part) => part.replace(/[.?+^$()[\]{}|\\]/g, '\\$&'))
  return new RegExp(`^${literal.join('.*')}$`).test(url)
}
