import type { Platform, Query } from '../_platform/platform.ts'
import type { BotUpdate } from './contract.ts'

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
export const reachingBots = (platform: Pick<Platform, 'transaction'>): Pick<Platform, 'transaction'> => ({
  async transaction(run) {
    const bots: Concerned = new Map()
    const result = await platform.transaction((query) => {
      concerned.set(query, bots)
      return run(query)
    })
    for (const bot of bots.keys()) waiting.get(bot)?.forEach((wake) => wake())
    return result
  },
})
