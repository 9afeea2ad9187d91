import { Refusal } from './function.ts'
import type { Platform } from './platform.ts'

/**
 * Counts one attempt in several places, each with its own limit, before it is made. Gives the mark by which it can be
 * taken back.
 */
export async function countAttempt(
  { transaction }: Pick<Platform, 'transaction'>,
  limits: Record<string, number>,
  { refusal, within = '15 minutes' }: { refusal: string; within?: string },
): Promise<string> {
  const attempt = crypto.randomUUID()
  const buckets = Object.keys(limits)
  // one after another: many at once would otherwise all find room
  await transaction(async (query) => {
    for (const bucket of buckets) await query('select pg_advisory_xact_lock(hashtext($1))', [bucket])
    const counts = await query<{ full: boolean }>(
      `select count(a.at) >= allowed as full
      from unnest($1::text[], $2::int[]) as limits (bucket, allowed)
      left join private.attempts a on a.bucket = limits.bucket and a.at > now() - $3::interval
      group by limits.bucket, allowed`,
      [buckets, Object.values(limits), within],
    )
    if (counts.some(({ full }) => full)) throw new Refusal(429, refusal)
    await query('insert into private.attempts (bucket, attempt) select unnest($1::text[]), $2::uuid', [
      buckets,
      attempt,
    ])
  })
  return attempt
}
