import { withRequestDeadline } from './deadlines.ts'

const AUTH_MS = 30_000
const BODILESS = new Set([204, 205, 304])

/** Says by the service's clock when a session runs out; this computer's may be hours off. How long it lasts counts. */
const withoutTime = (session: string) =>
  session.replace(/"expires_at":\s*\d+,?\s*/, '').replace(/,\s*}$/, '}')

/**
 * `fetch` for the service's client. A sign-in that hangs would lock everybody who waits for the session, so those
 * requests, body included, have a deadline; all others choose their own.
 */
export async function fetchWithAuthDeadline(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const url = new URL(input instanceof Request ? input.url : input, 'http://localhost')
  if (!url.pathname.startsWith('/auth/v1/')) return fetch(input, init)

  const caller = init?.signal ?? (input instanceof Request ? input.signal : undefined)
  caller?.throwIfAborted()
  return withRequestDeadline(async (deadline) => {
    const signal = caller ? AbortSignal.any([caller, deadline]) : deadline
    const response = await fetch(input, { ...init, signal })
    const body = BODILESS.has(response.status) ? null : withoutTime(await response.text())
    return new Response(body, {
      status: response.status,
      statusText: response.statusText,
      headers: response.headers,
    })
  }, AUTH_MS)
}
