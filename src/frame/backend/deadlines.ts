const REQUEST_MS = 20_000
const AUTH_MS = 30_000

/** Gives up on `run` after a while: it fails with `lateMessage`, and the signal it was given is aborted. */
export async function withRequestDeadline<T>(
  run: (signal: AbortSignal) => PromiseLike<T>,
  milliseconds = REQUEST_MS,
  lateMessage = 'request_timeout',
): Promise<T> {
  const controller = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const deadline = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new Error(lateMessage))
      controller.abort()
    }, milliseconds)
  })
  try {
    return await Promise.race([run(controller.signal), deadline])
  } finally {
    clearTimeout(timer)
  }
}

const BODILESS = new Set([204, 205, 304])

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
    const body = await response.text()
    return new Response(BODILESS.has(response.status) ? null : body, {
      status: response.status,
      statusText: response.statusText,
      headers: response.headers,
    })
  }, AUTH_MS)
}
