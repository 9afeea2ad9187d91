/*
 * Pushes stored updates to a bot's webhook. Each round of the loop claims the bot's oldest update
 * by moving its next attempt 30 seconds ahead, posts it, then either confirms it and goes on or
 * postpones it with the error and stops. Since no id but the lowest can be claimed, a later update
 * can't overtake a failed one.
 */
import { NotPublic } from '../_platform/locate.ts'
import type { Platform } from '../_platform/platform.ts'
import { reachOf } from '../_platform/reach.ts'
import type { BotUpdate, CloudBot } from './contract.ts'

/**
 * Has to stay well below the 30 seconds of a claim: with 10, about 20 are left to record the
 * outcome.
 */
const DEADLINE_MS = 10_000

type Next = {
  id: number
  payload: Omit<BotUpdate, 'id'>
  attempts: number
  webhook_url: string
  webhook_secret: string
}
type Failure = NonNullable<CloudBot['last_error']>

/** Sends a bot's updates to the address of its program, one after another, until one fails or none is left. */
export async function deliver(platform: Platform, bot: string) {
  const { query, vault } = platform
  for (;;) {
    // taken for longer than one attempt lasts: what another process is sending isn't sent twice
    const [next] = await query<Next>(
      `update cloud.updates u set next_attempt_at = now() + interval '30 seconds' from cloud.bots b
        where b.id = $1 and b.webhook_url is not null and b.status = 'active' and u.bot_id = b.id
          and u.id = (select min(id) from cloud.updates where bot_id = $1) and u.next_attempt_at <= now()
        returning u.id, u.payload, u.attempts, b.webhook_url, b.webhook_secret`,
      [bot],
    )
    // Also ends here when the oldest update is claimed or postponed, the bot isn't active or its
    // webhook is gone: the claim reads the bot's row afresh each round.
    if (!next) return
    const { id, payload, attempts, webhook_url, webhook_secret } = next
    const error = await failureOf(platform, { id, ...payload }, webhook_url, await vault.open(webhook_secret))
    if (error) {
      await query('select cloud.postpone_updates($1, $2, $3::text::jsonb)', [
        bot,
        attempts + 1,
        JSON.stringify(error),
      ])
      return
    }
    await query('select cloud.confirm_updates($1, $2)', [bot, id])
  }
}

async function failureOf(
  platform: Platform,
  update: object,
  address: string,
  secret: string,
): Promise<Failure | undefined> {
  const signal = AbortSignal.timeout(DEADLINE_MS)
  try {
    const response = await reachOf(platform)(address, {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        'User-Agent': 'TalvekBots/1.0',
        'X-Webhook-Secret': secret,
      },
      body: JSON.stringify(update),
      signal,
    })
    await response.body?.cancel()
    // a redirect counts as an error: it may lead anywhere
    return response.ok ? undefined : { category: 'программа ответила ошибкой', status: response.status }
  } catch (error) {
    // NotPublic is asked first, then the signal, which tells a timeout from other failures. Status
    // 0 marks the lack of a usable answer.
    const category =
      error instanceof NotPublic
        ? 'адрес не открыт для всех'
        : signal.aborted
          ? 'программа не ответила вовремя'
          : 'соединение не удалось'
    return { category, status: 0 }
  }
}
