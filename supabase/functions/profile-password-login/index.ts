import { AccountFailure } from '../_platform/accounts.ts'
import { loginAlias } from '../_platform/aliases.ts'
import { forEverybody, Refusal, text } from '../_platform/function.ts'
import { passwordDigest } from '../_platform/passwords.ts'

const FAILED = 'Не удалось войти. Проверьте логин и пароль.'
const NOBODY = '00000000-0000-0000-0000-000000000000'
const HANDLE_ATTEMPTS = 10
const ADDRESS_ATTEMPTS = 50

/** Opens a profile by its handle and password. */
export default forEverybody(async ({ body, platform, accounts }, request) => {
  const handle = text(body, 'handle').normalize('NFC').trim().replace(/^@/, '').toLowerCase().slice(0, 100)
  const password = await passwordDigest(text(body, 'password'))
  const buckets = [`password:handle:${handle}`, `password:address:${platform.addressOf(request)}`]

  // counted before it is tried, one after another: many at once would otherwise all find room
  await platform.transaction(async (query) => {
    await query('select pg_advisory_xact_lock(hashtext($1))', [buckets[0]])
    const counts = await query<{ full: boolean }>(
      `select count(a.at) >= allowed as full
      from unnest($1::text[], $2::int[]) as limits (bucket, allowed)
      left join private.attempts a on a.bucket = limits.bucket and a.at > now() - interval '15 minutes'
      group by limits.bucket, allowed`,
      [buckets, [HANDLE_ATTEMPTS, ADDRESS_ATTEMPTS]],
    )
    if (counts.some(({ full }) => full)) {
      throw new Refusal(429, 'Слишком много попыток. Повторите через 15 минут.')
    }
    await query('insert into private.attempts (bucket) select unnest($1::text[])', [buckets])
  })

  const [person] = await platform.query<{ email: string | null }>(
    'select u.email from public.profiles p join auth.users u on u.id = p.id where p.handle = $1',
    [handle],
  )
  // an unknown handle takes the same way and the same time as a wrong password
  const session = await accounts
    .signIn(person?.email ?? loginAlias(platform, NOBODY), password)
    .catch((error: unknown) => {
      if (error instanceof AccountFailure && error.status < 500) throw new Refusal(400, FAILED)
      throw error
    })
  await platform.query(
    `delete from private.attempts where bucket = $1
    or ctid = (select ctid from private.attempts where bucket = $2 order by at desc limit 1)`,
    buckets,
  )
  return { userId: session.user.id, accessToken: session.access_token, refreshToken: session.refresh_token }
})
