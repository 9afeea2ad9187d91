import type { Platform, Query } from '../_platform/platform.ts'
import { digest } from './digest.ts'
import { invalid, isInput } from './input.ts'

/** `body`: as it came, by which a repeat is told from something else under the same key. */
type Request = { user: string; method: string; key: string; body: string }

/**
 * Carries out a change once, however often it is asked for under one key. A repeat waits for the first to end and gets
 * its answer; a refusal takes the key back, so that the next press tries again.
 */
export async function once<Result>(
  { transaction }: Pick<Platform, 'transaction'>,
  { user, method, key, body }: Request,
  run: (query: Query) => Promise<Result>,
): Promise<Result> {
  const asked = await digest(body)
  return transaction(async (query) => {
    const [fresh] = await query(
      `insert into cloud.idempotency (user_id, method, key, input_hash) values ($1, $2, $3, $4)
      on conflict do nothing returning 1`,
      [user, method, key, asked],
    )
    const place = [user, method, key]
    if (!fresh) {
      const [before] = await query<{ input_hash: string; result: Result }>(
        'select input_hash, result from cloud.idempotency where user_id = $1 and method = $2 and key = $3',
        place,
      )
      if (before?.input_hash !== asked) throw invalid('Этот запрос уже был другим. Повторите действие.')
      return before.result
    }
    const result = await run(query)
    await query(
      'update cloud.idempotency set result = $4::text::jsonb where user_id = $1 and method = $2 and key = $3',
      [...place, JSON.stringify(withoutToken(result) ?? {})],
    )
    return result
  })
}

/** A token is told once and kept nowhere. */
function withoutToken(result: unknown) {
  if (!isInput(result) || !('token' in result)) return result
  const { token: _, ...rest } = result
  return { ...rest, token_issued: true }
}
