import { Refusal } from '../../_platform/function.ts'
import type { Platform } from '../../_platform/platform.ts'
import type { Author } from './clone.ts'

const DEADLINE_MS = 15_000
const EARLIER_MS = 60_000

/** What a sign-in gives. Some end after hours, and are made new by a second key. */
export type Keys = { access: string; refresh?: string; endsAt?: number }

type Reply = { error?: string; access_token?: string; refresh_token?: string; expires_in?: number }

/** GitHub, or one's own server with the same ways: the operator has registered this service there. */
export function createGithub({ setting }: Pick<Platform, 'setting'>) {
  const client = { id: setting('TALVEK_GITHUB_CLIENT_ID'), secret: setting('TALVEK_GITHUB_CLIENT_SECRET') }
  if (!client.id || !client.secret) throw new Refusal(400, 'OAUTH_NOT_CONFIGURED')
  const site = setting('TALVEK_GITHUB_URL') ?? 'https://github.com'
  const api = site === 'https://github.com' ? 'https://api.github.com' : `${site}/api/v3`

  async function ask<T>(
    address: string,
    request: { method?: string; body?: URLSearchParams },
    access?: string,
  ): Promise<T | undefined> {
    const response = await fetch(address, {
      ...request,
      headers: {
        Accept: 'application/json',
        'User-Agent': 'Talvek',
        ...(access && { Authorization: `Bearer ${access}` }),
      },
      signal: AbortSignal.timeout(DEADLINE_MS),
    }).catch(() => {
      throw new Refusal(502, 'GITHUB_UNREACHABLE')
    })
    return response.ok ? ((await response.json()) as T) : undefined
  }

  async function exchange(given: Record<string, string>): Promise<Keys> {
    const body = new URLSearchParams({ client_id: client.id!, client_secret: client.secret!, ...given })
    const reply = await ask<Reply>(`${site}/login/oauth/access_token`, { method: 'POST', body })
    if (!reply?.access_token) throw new Refusal(400, 'GITHUB_SIGN_IN_REFUSED')
    return {
      access: reply.access_token,
      refresh: reply.refresh_token,
      endsAt: reply.expires_in && Date.now() + reply.expires_in * 1000,
    }
  }

  const read = <T>(path: string, { access }: Keys) => ask<T>(`${api}${path}`, {}, access)

  return {
    /** Where somebody lets this service in. */
    signInAt(state: string, returnTo: string): string {
      const asked = { client_id: client.id!, redirect_uri: returnTo, scope: 'repo', state }
      return `${site}/login/oauth/authorize?${new URLSearchParams(asked)}`
    },

    signIn: (code: string, returnTo: string) => exchange({ code, redirect_uri: returnTo }),

    /** The same keys as long as they are good. */
    renewed: async (keys: Keys): Promise<Keys> =>
      keys.refresh && keys.endsAt && keys.endsAt < Date.now() + EARLIER_MS
        ? exchange({ grant_type: 'refresh_token', refresh_token: keys.refresh })
        : keys,

    async author(keys: Keys): Promise<Author & { login: string }> {
      const user = await read<{ id: number; login: string; name: string | null }>('/user', keys)
      if (!user) throw new Refusal(400, 'GITHUB_SIGN_IN_REFUSED')
      const { id, login, name } = user
      return { login, name: name || login, email: `${id}+${login}@users.noreply.github.com` }
    },

    /** Its full name, as it is now, if these keys may write there. */
    async repository(name: string, keys: Keys): Promise<string> {
      const found = await read<{ full_name: string; permissions?: { push?: boolean } }>(
        `/repos/${name}`,
        keys,
      )
      if (!found?.permissions?.push) throw new Refusal(400, 'GITHUB_REPOSITORY_NOT_AVAILABLE')
      return found.full_name
    },

    remoteOf: (name: string, { access }: Keys) => ({ url: `${site}/${name}.git`, token: access }),
  }
}
