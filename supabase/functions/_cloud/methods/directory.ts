/*
 * Answers two read-only lookups over public bots and channels. search ranks the entries that match
 * the typed text, or returns a popular list when nothing was typed, and resolve turns one exact
 * username into a record or a 404. The search SQL is put together at load time from one fragment
 * per kind of entry, which share their columns so that union all can join them.
 */
import { Refusal } from '../../_platform/function.ts'
import type { CloudDestination, CloudDirectoryEntry } from '../contract.ts'
import { oneOf, text } from '../input.ts'
import { type MethodsOf, read } from '../method.ts'

export const directory: MethodsOf<'search' | 'resolve'> = {
  search: read(async ({ params, query }) => {
    const asked = text(params, 'query', 200).trim()
    // Blanks alone count as nothing typed. POPULAR has no placeholder, so it must get an empty
    // parameter list.
    return query<CloudDirectoryEntry>(asked ? FOUND : POPULAR, asked ? [asked] : [])
  }),

  resolve: read(async ({ params, query }) => {
    const kind = oneOf(params, 'kind', ['bot', 'channel'])
    // The comparison in SQL is exact, and username() in names.ts yields lower-case names.
    const username = text(params, 'username', 100).toLowerCase()
    const [found] = await query<CloudDestination>(
      kind === 'bot'
        ? `select id, name, description from cloud.bots where username = $1 and status <> 'deleted'`
        : `select id, name, description from cloud.chats where username = $1 and is_public and status = 'active'`,
      [username],
    )
    if (!found) throw new Refusal(404, kind === 'bot' ? 'Бот не найден.' : 'Канал не найден.')
    return found
  }),
}

/**
 * Ends in a where clause, as BOT and CHANNEL do, so that FOUND can append "and ..." to it.
 */
const SERVICE = `select target_id as id, 'service' as kind, 'Мастер ботов' as name, username, true as official
  from cloud.names where username = 'botmaster'`
const BOT = `select id, 'bot' as kind, name, username, false as official from cloud.bots where status = 'active'`
const CHANNEL = `select id, 'channel' as kind, name, username, false as official from cloud.chats
  where is_public and status = 'active'`

/** Nothing was typed yet: the service itself, then where most is going on. */
const POPULAR = `${SERVICE}
  union all (${BOT} order by last_update desc limit 14)
  union all (${CHANNEL} order by member_count desc limit 15)`

/**
 * For SERVICE the expression is swapped for literals: its name is an output alias, which a where
 * clause cannot see. The replaced text must stay identical to the one written here.
 */
const matches = `to_tsvector('simple', cloud.words(name || ' ' || username)) @@ cloud.beginnings($1)`
const FOUND = `select * from (
    (${SERVICE} and ${matches.replace("name || ' ' || username", "'Мастер ботов botmaster'")})
    union all (${BOT} and ${matches} limit 30)
    union all (${CHANNEL} and ${matches} limit 30)) found
  order by username <> lower(ltrim($1, '@')), not official, char_length(name), username limit 30`
