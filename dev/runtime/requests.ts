// Requests that the browser holds until the layer has decided: cached media, navigations, changed headers.
import type { Session } from './chromium/protocol.ts'
import type { Frames } from './frames.ts'
import type { Permissions } from './permissions.ts'
import type { BrowserSession } from './session.ts'

/**
 * From the browser's resource types to Electron's. `Document` is absent because it depends on the
 * frame; other types missing here become `other`.
 */
const kinds: Partial<Record<string, Electron.OnBeforeSendHeadersListenerDetails['resourceType']>> = {
  Stylesheet: 'stylesheet',
  Script: 'script',
  Image: 'image',
  Font: 'font',
  XHR: 'xhr',
  Fetch: 'xhr',
  Media: 'media',
  Ping: 'ping',
  WebSocket: 'webSocket',
}

export async function answerRequests({
  part,
  media,
  browserSession,
  contents,
  mayNavigate,
  frames,
  permissions,
}: {
  part: Session
  /** From a scheme to the address where its content is served. */
  media: Record<string, string>
  browserSession: BrowserSession
  contents: object
  mayNavigate: (url: string) => boolean
  frames: Frames
  permissions: Permissions
}) {
  part.on('Fetch.requestPaused', async (paused) => {
    const { requestId, request, resourceType, frameId } = paused
    const mediaAddress = media[request.url.slice(0, request.url.indexOf(':') + 1)]
    const isMainFrame = frameId === frames.main.id
    const isPage = isMainFrame && resourceType === 'Document'
    const done = (answer: Promise<unknown>) => void answer.catch(() => {}) // the page no longer wants it

    // A status code means the request is paused a second time, now with its response, as asked for
    // by `interceptResponse` below. This has to come first, or the page would be treated as a new
    // request. The given headers replace the received ones, so those are copied in.
    if (paused.responseStatusCode !== undefined) {
      const policy = { name: 'permissions-policy', value: await permissions.policy() }
      const responseHeaders = [...(paused.responseHeaders ?? []), policy]
      const responseCode = paused.responseStatusCode
      return done(part.send('Fetch.continueResponse', { requestId, responseCode, responseHeaders }))
    }
    if (mediaAddress) {
      // Encoding turns the whole URL into a single path segment, so its slashes and question mark
      // survive the redirect.
      const responseHeaders = [{ name: 'location', value: mediaAddress + encodeURIComponent(request.url) }]
      return done(part.send('Fetch.fulfillRequest', { requestId, responseCode: 307, responseHeaders }))
    }
    if (isPage && !mayNavigate(request.url))
      return done(part.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' }))

    if (isPage) return done(part.send('Fetch.continueRequest', { requestId, interceptResponse: true }))

    const rule = browserSession.headerRule()
    if (!rule || !rule.urls.some((pattern) => matches(pattern, request.url)))
      return done(part.send('Fetch.continueRequest', { requestId }))
    const document = isMainFrame ? 'mainFrame' : 'subFrame'
    const details = {
      url: request.url,
      method: request.method,
      webContents: contents,
      frame: frames.get(frameId) ?? null,
      resourceType: resourceType === 'Document' ? document : (kinds[resourceType] ?? 'other'),
      requestHeaders: { ...request.headers },
    }
    // The request stays held until the listener calls back, which it may do later. Headers it
    // returns replace the full set; without any, the browser's own remain.
    rule.listener(details as never, ({ requestHeaders, cancel }) => {
      if (cancel) return done(part.send('Fetch.failRequest', { requestId, errorReason: 'BlockedByClient' }))
      const headers = Object.entries(requestHeaders ?? {}).map(([name, value]) => ({
        name,
        value: String(value),
      }))
      done(part.send('Fetch.continueRequest', requestHeaders ? { requestId, headers } : { requestId }))
    })
  })

  // Only requests that match one of these are paused at all. The list is built anew for each call,
  // since the header rule can change.
  const patterns = () => [
    ...Object.keys(media).map((scheme) => ({ urlPattern: `${scheme}*` })),
    { urlPattern: '*', resourceType: 'Document' as const },
    ...(browserSession.headerRule()?.urls ?? []).map((urlPattern) => ({ urlPattern })),
  ]
  browserSession.onHeaderRule(() => void part.send('Fetch.enable', { patterns: patterns() }).catch(() => {}))
  await part.send('Fetch.enable', { patterns: patterns() })
}

function matches(pattern: string, url: string) {
  const [first, ...rest] = pattern.split('*')
  if (!url.startsWith(first!)) return false
  let at = first!.length
  for (const piece of rest) {
    const found = piece === '' ? url.length : url.indexOf(piece, at)
    if (found < 0) return false
    at = found + piece.length
  }
  return at === url.length || pattern.endsWith('*')
}
