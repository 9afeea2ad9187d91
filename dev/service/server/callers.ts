import { jwtVerify, SignJWT } from 'jose'
import type { Keys } from '../keys.ts'

export const ACCESS_SECONDS = 3600

export type Caller = {
  role: 'anon' | 'authenticated' | 'service_role'
  /** What the database is told about the caller, as JSON text. */
  claims: string
  user?: string
  session?: string
  /** Seconds since 1970. */
  expires?: number
}

export type Callers = ReturnType<typeof createCallers>

/** Who speaks: the public key, the service key, or the access token of a session. */
export function createCallers({ publicKey, serviceKey, secret }: Keys) {
  const key = new TextEncoder().encode(secret)
  const anon: Caller = { role: 'anon', claims: '{"role":"anon"}' }
  const service: Caller = { role: 'service_role', claims: '{"role":"service_role"}' }
  // a page sends the same token for an hour: checking its signature once is enough
  const known = new Map<string, Caller>()

  async function byToken(token: string): Promise<Caller | undefined> {
    if (token === publicKey) return anon
    if (token === serviceKey) return service
    const now = Date.now() / 1000
    const before = known.get(token)
    if (before) return before.expires! > now ? before : undefined
    try {
      const { payload } = await jwtVerify(token, key, { algorithms: ['HS256'], audience: 'authenticated' })
      const caller: Caller = {
        role: 'authenticated',
        claims: JSON.stringify(payload),
        user: payload.sub!,
        session: payload['session_id'] as string,
        expires: payload.exp!,
      }
      if (known.size >= 5_000) known.clear()
      known.set(token, caller)
      return caller
    } catch {
      return undefined
    }
  }

  return {
    byToken,
    /** Nobody when the request names no key or its session has run out. */
    async identify(request: Request): Promise<Caller | undefined> {
      const apikey = request.headers.get('apikey')
      const bearer = request.headers.get('authorization')?.replace(/^Bearer /i, '')
      if (apikey !== publicKey && apikey !== serviceKey && bearer !== publicKey) return undefined
      return byToken(bearer ?? apikey!)
    },
    accessToken: (claims: Record<string, unknown>) =>
      new SignJWT(claims)
        .setProtectedHeader({ alg: 'HS256', typ: 'JWT' })
        .setAudience('authenticated')
        .setIssuedAt()
        .setExpirationTime(`${ACCESS_SECONDS}s`)
        .sign(key),
  }
}
