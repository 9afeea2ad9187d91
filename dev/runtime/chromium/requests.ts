// Requests that the browser holds until the layer has decided: cached media, navigations, changed headers.
import type { BrowserSession } from '../electron/session.ts'
import type { Session } from './protocol.ts'
import type { Frames } from './frames.ts'
import type { Permissions } from './permissions.ts'

/**
 * Answers the requests that the browser pauses in one session. A media scheme is redirected to the
 * address that serves it, a refused navigation of the main frame is aborted, and what remains goes
 * on, with the headers that the session changed. A main-frame document pauses a second time when
 * its response arrives, to get the permissions policy added. Which requests pause at all follows
 * from patterns made of the media schemes and the header rules, so these are sent again when a
 * rule is announced.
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
  // Listens before `enable` runs, because a paused request hangs until somebody answers it.
  part.on('Fetch.requestPaused', (paused) => {
    const { requestId, request, resourceType, frameId, responseStatusCode } = paused
    const mediaAddress = media[request.url.slice(0, request.url.indexOf(':') + 1)]
    const isMainFrame = frameId === frames.main.id
    const isPage = isMainFrame && resourceType === 'Document'

    let answer: Promise<unknown>
    // A status code means that the server has already answered, so this is the second pause, the
    // one asked for by `interceptResponse`.
    if (responseStatusCode !== undefined) {
      const policy = { name: 'permissions-policy', value: permissions.policy() }
      const responseHeaders = [...(paused.responseHeaders ?? []), policy]
      answer = part.send('Fetch.continueResponse', {
        requestId,
        responseCode: responseStatusCode,
        responseHeaders,
      })
    } else if (mediaAddress) {
      const responseHeaders = [{ name: 'location', value: mediaAddress + encodeURIComponent(request.url) }]
      answer = part.send('Fetch.fulfillRequest', { requestId, responseCode: 307, responseHeaders })
    } else if (isPage && !mayNavigate(request.url)) {
      answer = part.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' })
    } else {
      const document = isMainFrame ? 'mainFrame' : 'subFrame'
      const headers = browserSession.changedHeaders({
        url: request.url,
        method: request.method,
        webContents: contents,
        frame: frames.get(frameId) ?? null,
        resourceType: resourceType === 'Document' ? document : (kinds[resourceType] ?? 'other'),
        requestHeaders: { ...request.headers },
      })
      // Without changed headers the field is left out, and the browser sends its own.
      const change = headers && { headers: Object.entries(headers).map(([name, value]) => ({ name, value })) }
      answer = part.send('Fetch.continueRequest', { requestId, interceptResponse: isPage, ...change })
    }
    answer.catch(() => {}) // the page no longer wants it
  })

  const enable = () => {
    // Worked out anew at each call, so that header rules added since then count. The `*` pattern
    // for documents below is what lets `mayNavigate` see navigations to other addresses.
    const urls = [...Object.keys(media).map((scheme) => `${scheme}*`), ...browserSession.headerUrls()]
    const patterns = urls.map((urlPattern) => ({ urlPattern }))
    return part.send('Fetch.enable', {
      patterns: [...patterns, { urlPattern: '*', resourceType: 'Document' }],
    })
  }
  browserSession.onHeaderRule(() => void enable().catch(() => {}))
  await enable()
}
