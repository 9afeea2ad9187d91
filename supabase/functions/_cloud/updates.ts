import type { Platform, Query } from '../_platform/platform.ts'
import { Refusal } from '../_platform/function.ts'
import type { BotUpdate } from './contract.ts'
import { type Input, whole } from './input.ts'
import { deadToken, type Program } from './tokens.ts'
import { deliver } from './webhooks.ts'

// What bots' programs hear, from the change that causes it until it is confirmed.

type Told<Update> = Update extends BotUpdate ? Omit<Update, 'id' | 'from'> : never
/** `from`: somebody's account. The bot hears no more of them than their name. */
export type News = Told<BotUpdate> & { from: string }

/** `pushed`: whether its program has an address of its own, in place of asking. */
type Concerned = Map<string, { pushed: boolean }>

/** The bots that a transaction under way has something for. */
const concerned = new WeakMap<Query, Concerned>()
/** Ends the wait of programs that ask for updates, by the bot's id. */
const waiting = new Map<string, Set<() => void>>()

/** Tells a bot, as part of the change: called with the `query` of its transaction. */
export async function tell(query: Query, bot: string, { from, ...update }: News) {
  // The bot's row counts, and stays locked until the end: numbers rise in the order of commits, so a program that
  // confirms one of them has heard all before it.
  const [told] = await query<{ pushed: boolean }>(
    `with next as (
      update cloud.bots set last_update = last_update + 1 where id = $1 and status <> 'deleted'
      returning id, last_update, webhook_url is not null as pushed
    ), written as (
      insert into cloud.updates (bot_id, id, payload)
      select next.id, last_update, $3::text::jsonb || jsonb_build_object('from', jsonb_build_object('name', display_name))
      from next, public.profiles p where p.id = $2
    )
    select pushed from next`,
    [bot, from, JSON.stringify(update)],
  )
  if (told) noteBot(query, bot, told)
}

/** Whoever waits for this bot looks again once the change is certain. */
export function noteBot(query: Query, bot: string, { pushed }: { pushed: boolean }) {
  concerned.get(query)?.set(bot, { pushed })
}

/** Transactions whose end is noticed by the bots that they concern. */
export const reachingBots = (platform: Platform): Pick<Platform, 'transaction'> => ({
  async transaction(run) {
    const bots: Concerned = new Map()
    const result = await platform.transaction((query) => {
      concerned.set(query, bots)
      return run(query)
    })
    for (const [bot, { pushed }] of bots) {
      waiting.get(bot)?.forEach((wake) => wake())
      if (pushed) platform.afterwards(() => deliver(platform, bot))
    }
    return result
  },
})

const MOST_SECONDS = 25
const MOST_UPDATES = 100
/** Programs of one bot that wait at once: each of them looks again and again. */
const MOST_WAITING = 20
/** Another process may have written one. */
const LOOK_MS = 1_000

/** For programs without an address of their own: answers as soon as there is something, or when the time is up. */
export async function nextUpdates(
  { query }: Pick<Platform, 'query'>,
  { id: bot, token_hash }: Program,
  { after = 0, limit = MOST_UPDATES, wait = 0 }: Input,
  { signal }: Request,
): Promise<BotUpdate[]> {
  const heard = whole({ after }, 'after', 0, Number.MAX_SAFE_INTEGER)
  const most = whole({ limit }, 'limit', 1, MOST_UPDATES)
  const end = Date.now() + whole({ wait }, 'wait', 0, MOST_SECONDS) * 1_000

  async function look() {
    const [state] = await query<{ pushed: boolean; updates: BotUpdate[] }>(
      `select webhook_url is not null as pushed, (
        select coalesce(jsonb_agg(jsonb_build_object('id', id) || payload order by id), '[]')
        from (select id, payload from cloud.updates where bot_id = $1 and id > $3 order by id limit $4) next
      ) as updates from cloud.bots where id = $1 and token_hash = $2`,
      [bot, token_hash, heard, most],
    )
    // a new one was issued while this program waited
    if (!state) throw deadToken()
    if (state.pushed)
      throw new Refusal(
        409,
        'У бота подключён webhook. Отключите его, чтобы спрашивать о событиях.',
        'INVALID',
      )
    return state.updates
  }

  let wake = () => {}
  const woken = () => wake()
  const others = waiting.get(bot) ?? new Set()
  if (others.size >= MOST_WAITING)
    throw new Refusal(429, 'События этого бота уже ждёт слишком много программ.')
  waiting.set(bot, others.add(woken))
  signal.addEventListener('abort', woken)
  try {
    await query(
      'select cloud.confirm_updates(id, $2) from cloud.bots where id = $1 and webhook_url is null',
      [bot, heard],
    )
    for (;;) {
      // before the look: what is written meanwhile ends the wait
      const news = new Promise<void>((resolve) => (wake = resolve))
      const updates = await look()
      const left = end - Date.now()
      if (updates.length || left <= 0 || signal.aborted) return updates
      const timer = setTimeout(wake, Math.min(left, LOOK_MS))
      await news
      clearTimeout(timer)
    }
  } finally {
    signal.removeEventListener('abort', woken)
    others.delete(woken)
    if (!others.size) waiting.delete(bot)
  }
}
