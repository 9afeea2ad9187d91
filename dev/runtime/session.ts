// `session` and `protocol`: what the shell decides about permissions, request headers and its own media scheme.
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import type { Loopback } from './loopback.ts'

type PermissionCheck = Parameters<Electron.Session['setPermissionCheckHandler']>[0]
type PermissionRequest = Parameters<Electron.Session['setPermissionRequestHandler']>[0]
type HeaderListener = (
  details: Electron.OnBeforeSendHeadersListenerDetails,
  callback: (response: Electron.BeforeSendResponse) => void,
) => void
/**
 * One rule with its address patterns. They are only kept here; matching them is left to whoever
 * reads the rule.
 */
export type HeaderRule = { urls: string[]; listener: HeaderListener }
export type BrowserSession = ReturnType<typeof createSession>

/**
 * Keeps what the shell registers through Electron's interface, and gives the rest of the runtime
 * ways to ask for it: `mediaAddresses`, `headerRule` and `isPermitted`.
 */
export function createSession({ loopback }: { loopback: Loopback }) {
  const media = new Map<string, (request: Request) => Response | Promise<Response>>()
  let check: PermissionCheck = null
  let request: PermissionRequest = null
  let headerRule: HeaderRule | undefined
  const headerRuleListeners: (() => void)[] = []

  // The rest of the path is a whole address, percent-encoded:
  // 'ruvo-media%3A%2F%2Fcache%2Ficon.svg' is decoded, and the part before its first colon,
  // 'ruvo-media', picks the handler.
  const mediaAddress = loopback.open(async (rest, incoming, response) => {
    const url = decodeURIComponent(rest)
    const handler = media.get(url.slice(0, url.indexOf(':')))
    if (!handler) return void response.writeHead(404).end()
    // The browser asks this before it sends a `range` header to another origin. The handler is not
    // involved, but the headers of the real answer come from it alone.
    if (incoming.method === 'OPTIONS') {
      const allow = { 'access-control-allow-origin': '*', 'access-control-allow-headers': 'range' }
      return void response.writeHead(204, allow).end()
    }
    // These two describe the connection to the loopback server, not the request for the media.
    const { host: _host, connection: _connection, ...headers } = incoming.headers as Record<string, string>
    const answer = await handler(new Request(url, { method: incoming.method, headers }))
    response.writeHead(answer.status, Object.fromEntries(answer.headers))
    if (!answer.body || incoming.method === 'HEAD') return void response.end()
    // A player that seeks drops its request in the middle.
    await pipeline(Readable.fromWeb(answer.body as never), response).catch(() => response.destroy())
  })

  const defaultSession = {
    setPermissionCheckHandler: (handler) => void (check = handler),
    setPermissionRequestHandler: (handler) => void (request = handler),
    webRequest: {
      onBeforeSendHeaders(
        filter: { urls: string[] } | HeaderListener | null,
        listener?: HeaderListener | null,
      ) {
        // A listener alone applies to every address. Null for the filter or the listener leaves
        // `chosen` empty, which removes the rule.
        const [urls, chosen] = typeof filter === 'function' ? [['*'], filter] : [filter?.urls ?? [], listener]
        headerRule = chosen ? { urls, listener: chosen } : undefined
        // Told of a removal too. Listeners get no value and read `headerRule()` themselves.
        for (const changed of headerRuleListeners) changed()
      },
    } satisfies Pick<Electron.WebRequest, 'onBeforeSendHeaders'>,
  } satisfies Pick<Electron.Session, 'setPermissionCheckHandler' | 'setPermissionRequestHandler'> & {
    webRequest: object
  }

  return {
    session: { defaultSession },
    protocol: {
      registerSchemesAsPrivileged: () => {},
      handle: (scheme, handler) => void media.set(scheme, handler as never),
    } satisfies Pick<Electron.Protocol, 'registerSchemesAsPrivileged' | 'handle'>,

    /** From each scheme of the shell to the address where its content is served. */
    async mediaAddresses() {
      const address = await mediaAddress
      // Every scheme has the same address. Schemes handled after this call are missing from its
      // result.
      return Object.fromEntries([...media.keys()].map((scheme) => [`${scheme}:`, address]))
    },
    headerRule: () => headerRule,
    onHeaderRule: (listener: () => void) => void headerRuleListeners.push(listener),

    /** Whether a page or frame may use something: the shell's check and request handler must both agree. */
    async isPermitted(
      page: unknown,
      permission: string,
      url: string,
      isMainFrame: boolean,
    ): Promise<boolean> {
      const details = { isMainFrame, requestingUrl: url, mediaTypes: ['audio', 'video'] as const }
      const origin = new URL(url).origin + '/'
      // A handler that was never set counts as consent. A refusal here ends the matter before the
      // request handler is asked.
      if (check && !check(page as never, permission as never, origin, details as never)) return false
      const asks = request
      if (!asks) return true
      // `resolve` is the handler's callback, so the answer waits until the shell calls it.
      return new Promise((resolve) => asks(page as never, permission as never, resolve, details as never))
    },
  }
}
