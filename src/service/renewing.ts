import type { SupabaseClient } from '@supabase/supabase-js'

/** Any other answer, as "later", says nothing about the session. */
const REFUSALS = new Set([400, 401, 403, 404])

/**
 * The client renews a session in good time, by this computer's clock. One that was set back meanwhile says so too
 * late: then the service refuses the request, and it goes out once more with a new token.
 */
export function createRenewing({
  fetch,
  auth,
}: {
  fetch: typeof globalThis.fetch
  auth: SupabaseClient['auth']
}): typeof globalThis.fetch {
  let renewal: Promise<void> | undefined

  /**
   * A session that was ended from afar lives on in the client for as long as its token would have lasted. When the
   * service refuses both the token and a new one, it is over.
   */
  async function renew(refused: string) {
    const { error } = await auth.refreshSession()
    const isOver = error && REFUSALS.has(error.status ?? 0)
    if (isOver && refused === (await tokenNow())) await auth.signOut({ scope: 'local' })
  }

  const tokenNow = async () => {
    const { data } = await auth.getSession()
    return data.session && `Bearer ${data.session.access_token}`
  }

  return async function renewing(input, init) {
    const response = await fetch(input, init)
    const headers = new Headers(init?.headers)
    const sent = headers.get('authorization')
    // Sign-in requests are the renewal itself; a body that was a stream is gone.
    const { pathname } = new URL(input instanceof Request ? input.url : input)
    if (response.status !== 401 || pathname.startsWith('/auth/v1/')) return response
    if (init?.body && typeof init.body !== 'string') return response

    if (sent && sent === (await tokenNow())) {
      renewal ??= renew(sent).finally(() => (renewal = undefined))
      await renewal
    }
    const token = await tokenNow()
    if (!token || token === sent) return response
    headers.set('authorization', token)
    return fetch(input, { ...init, headers })
  }
}
