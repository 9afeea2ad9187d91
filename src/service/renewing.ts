import type { SupabaseClient } from '@supabase/supabase-js'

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
  let renewal: Promise<unknown> | undefined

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

    if (sent === (await tokenNow())) {
      renewal ??= auth.refreshSession().finally(() => (renewal = undefined))
      await renewal
    }
    const token = await tokenNow()
    if (!token || token === sent) return response
    headers.set('authorization', token)
    return fetch(input, { ...init, headers })
  }
}
