import { AccountFailure } from './accounts.ts'
import { hasLoginAlias, loginAlias } from './aliases.ts'
import { countAttempt } from './attempts.ts'
import { type Call, Refusal } from './function.ts'
import { passwordDigest } from './passwords.ts'
import type { Platform } from './platform.ts'

const FAILED = 'Не удалось войти. Проверьте логин и пароль.'
const TOO_MANY = 'Слишком много попыток. Повторите через 15 минут.'

type Person = { handle: string; email: string | null }

/** Opens a profile by its password; `name` is what was typed when nobody answers to it. */
export async function signInWithPassword(
  { body, platform, accounts }: Call,
  request: Request,
  { name, person }: { name: string; person: Person | undefined },
) {
  const password = await passwordDigest(String(body['password']))
  const login = person?.handle ?? name
  const address = platform.addressOf(request)
  const ownBucket = `password:login:${login}:${address}`
  const limits = {
    [`password:address:${address}`]: 50,
    // whoever knows a login must not be able to lock its owner out, and many addresses must not guess without end
    [`password:login:${login}`]: 200,
    [ownBucket]: 10,
  }
  const attempt = await countAttempt(platform, limits, { refusal: TOO_MANY })
  // an unknown name takes the same way and the same time as a wrong password
  const signIn = (email = loginAlias(platform)) => accounts.signIn(email, password)
  const session = await signIn(person?.email ?? undefined)
    .catch(async (error: unknown) => {
      // somebody who signs in at the same moment may have given the account its new address
      const email = person && (await addressOf(platform, person))
      if (!email || email === person.email) throw error
      return signIn(email)
    })
    .catch((error: unknown) => {
      if (error instanceof AccountFailure && error.status < 500) throw new Refusal(400, FAILED)
      throw error
    })
  await platform.query(
    'delete from private.attempts where bucket = any ($1) and (attempt = $2 or bucket = $3)',
    [Object.keys(limits), attempt, ownBucket],
  )
  if (!hasLoginAlias(platform, session.user)) {
    const email = loginAlias(platform)
    // the next sign-in tries again
    await accounts.update(session.user.id, { email, email_confirm: true }).catch(() => {})
  }
  return { userId: session.user.id, accessToken: session.access_token, refreshToken: session.refresh_token }
}

async function addressOf({ query }: Platform, { handle }: Person) {
  const [account] = await query<{ email: string | null }>(
    'select email from auth.users join public.profiles using (id) where handle = $1',
    [handle],
  )
  return account?.email
}
