import { AccountFailure } from '../_platform/accounts.ts'
import { hasLoginAlias, loginAlias } from '../_platform/aliases.ts'
import { forEverybody, Refusal, text } from '../_platform/function.ts'
import { passwordDigest } from '../_platform/passwords.ts'

const FAILED = 'Не удалось войти. Проверьте логин и пароль.'

/** Opens a profile by its handle and password. */
export default forEverybody(async ({ body, platform, accounts }, request) => {
  const handle = text(body, 'handle').slice(0, 100).normalize('NFC').trim().replace(/^@/, '').toLowerCase()
  const password = await passwordDigest(text(body, 'password'))
  const address = platform.addressOf(request)
  const limits = {
    [`password:address:${address}`]: 50,
    // whoever knows a login must not be able to lock its owner out, and many addresses must not guess without end
    [`password:login:${handle}`]: 200,
    [`password:login:${handle}:${address}`]: 10,
  }
  const attempt = crypto.randomUUID()
  const buckets = Object.keys(limits)

  // counted before it is tried, one after another: many at once would otherwise all find room
  await platform.transaction(async (query) => {
    for (const bucket of buckets) await query('select pg_advisory_xact_lock(hashtext($1))', [bucket])
    const counts = await query<{ full: boolean }>(
      `select count(a.at) >= allowed as full
      from unnest($1::text[], $2::int[]) as limits (bucket, allowed)
      left join private.attempts a on a.bucket = limits.bucket and a.at > now() - interval '15 minutes'
      group by limits.bucket, allowed`,
      [buckets, Object.values(limits)],
    )
    if (counts.some(({ full }) => full)) {
      throw new Refusal(429, 'Слишком много попыток. Повторите через 15 минут.')
    }
    await query('insert into private.attempts (bucket, attempt) select unnest($1::text[]), $2::uuid', [
      buckets,
      attempt,
    ])
  })

  const [person] = await platform.query<{ email: string | null }>(
    'select u.email from public.profiles p join auth.users u on u.id = p.id where p.handle = $1',
    [handle],
  )
  // an unknown handle takes the same way and the same time as a wrong password
  const session = await accounts
    .signIn(person?.email ?? loginAlias(platform), password)
    .catch((error: unknown) => {
      if (error instanceof AccountFailure && error.status < 500) throw new Refusal(400, FAILED)
      throw error
    })
  await platform.query(
    'delete from private.attempts where bucket = any ($1) and (attempt = $2 or bucket = $3)',
    [buckets, attempt, buckets[2]],
  )
  if (!hasLoginAlias(platform, session.user)) {
    const email = loginAlias(platform)
    // the next sign-in tries again
    await accounts.update(session.user.id, { email, email_confirm: true }).catch(() => {})
  }
  return { userId: session.user.id, accessToken: session.access_token, refreshToken: session.refresh_token }
})
