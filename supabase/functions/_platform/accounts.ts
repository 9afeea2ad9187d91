/*
 * Wraps the HTTP interface of the project's account service in a few typed calls. They all go
 * through one helper, which picks the keys, sends JSON and turns an unsuccessful answer into an
 * AccountFailure. Its status lets callers tell a refusal, below 500, from a service that is
 * failing itself.
 */
import type { Platform } from './platform.ts'

export type Account = {
  id: string
  email: string
  phone: string
  is_anonymous: boolean
  user_metadata: Record<string, unknown>
}

type Changes = {
  email?: string
  email_confirm?: true
  phone?: string
  phone_confirm?: true
  password?: string
  user_metadata?: object
  app_metadata?: object
}
type Session = { access_token: string; refresh_token: string; user: Account }
type Reach = Pick<Platform, 'url' | 'fetch' | 'publicKey' | 'serviceKey'>

export class AccountFailure extends Error {
  readonly status: number

  constructor(status: number) {
    super(`The account service answered ${status}.`)
    this.status = status
  }
}

/** The account service of the project, with the rights that only functions have. */
export function createAccounts({ url, fetch, publicKey, serviceKey }: Reach) {
  // The service key is the bearer unless another is given. Only ofSession gives one, the person's
  // own token, and then the public key goes along as apikey, so that call carries no service
  // rights. T is a promise of the caller: the answer's shape isn't checked.
  async function ask<T>(method: string, path: string, body?: object, bearer = serviceKey): Promise<T> {
    const response = await fetch(`${url}/auth/v1/${path}`, {
      method,
      headers: {
        apikey: bearer === serviceKey ? serviceKey : publicKey,
        Authorization: `Bearer ${bearer}`,
        'Content-Type': 'application/json',
      },
      body: body && JSON.stringify(body),
    })
    if (!response.ok) {
      await response.body?.cancel()
      throw new AccountFailure(response.status)
    }
    return (await response.json()) as T
  }

  return {
    ofSession: (accessToken: string) => ask<Account>('GET', 'user', undefined, accessToken),
    signIn: (email: string, password: string) =>
      ask<Session>('POST', 'token?grant_type=password', { email, password }),
    create: (account: Changes) => ask<Account>('POST', 'admin/users', account),
    update: (id: string, changes: Changes) => ask<Account>('PUT', `admin/users/${id}`, changes),
    remove: (id: string) => ask<object>('DELETE', `admin/users/${id}`),
    // Hands the token back to the caller, who passes it on in place of a mailed link.
    oneTimeToken: (email: string) =>
      ask<{ hashed_token: string; verification_type: string }>('POST', 'admin/generate_link', {
        type: 'magiclink',
        email,
      }),
  }
}
