import { AccountFailure } from '../_platform/accounts.ts'
import { loginAlias } from '../_platform/aliases.ts'
import { forEverybody, Refusal, text } from '../_platform/function.ts'
import { passwordDigest } from '../_platform/passwords.ts'

const FAILED = 'Не удалось войти. Проверьте логин и пароль.'
const NOBODY = '00000000-0000-0000-0000-000000000000'
const LIMITS = { handle: 10, address: 50 }

/** Opens a profile by its handle and password. */
export default forEverybody(async ({ body, platform, accounts, address }) => {
  const handle = text(body, 'handle').normalize('NFC').trim().replace(/^@/, '').toLowerCase().slice(0, 100)
  const password = await passwordDigest(text(body, 'password'))
  const buckets = [`password:handle:${handle}`, `password:address:${address}`]

  // counted before it is tried: many attempts at once would otherwise all find room
  const attempts = await platform.query<{ bucket: string; count: number }>(
    `with mine as (insert into private.attempts (bucket) select unnest($1::text[]))
    select bucket, count(*) from private.attempts
    where bucket = any ($1) and at > now() - interval '15 minutes' group by bucket`,
    [buckets],
  )
  const before = (bucket: string) => attempts.find((row) => row.bucket === bucket)?.count ?? 0
  if (before(buckets[0]!) >= LIMITS.handle || before(buckets[1]!) >= LIMITS.address) {
    throw new Refusal(429, 'Слишком много попыток. Повторите через 15 минут.')
  }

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
