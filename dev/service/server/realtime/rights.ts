/*
 * Asks the database whether sessions have ended and what a caller may do on a topic. Joining and
 * renewing ask for one caller, the regular check for all channels at once.
 */
import type { Database } from '../../database/index.ts'
import type { Caller } from '../callers.ts'
import { asCaller, isEndedSession, literal } from '../sql.ts'
import type { Channel } from './channel.ts'

export type Rights = ReturnType<typeof createRights>

/** What the database says about a listener. */
export function createRights({ query }: Pick<Database, 'query'>) {
  // A session has ended if `realtime.ended_sessions` names it, or if it has no row in
  // `auth.sessions` that is still valid. No sessions, no query.
  async function ended(sessions: string[]) {
    if (!sessions.length) return new Set<string>()
    const rows = await query<{ id: string }>(
      `select realtime.ended_sessions($1::uuid[]) as id union
      select heard from unnest($1::uuid[]) heard where not exists (select from auth.sessions s
        where s.id = heard and (s.not_after is null or s.not_after > now()))`,
      [sessions],
    )
    return new Set(rows.map(({ id }) => id))
  }

  return {
    hasEnded: async ({ session }: Caller) => (await ended(session ? [session] : [])).size > 0,

    async markEnded(channels: Iterable<Channel>) {
      const all = [...channels]
      // Many channels share a session, so each is asked about once. Channels without a session are
      // looked up as an empty text, which is no uuid and so never among the ended.
      const gone = await ended([...new Set(all.flatMap(({ caller }) => caller.session ?? []))])
      for (const channel of all) channel.ended = gone.has(channel.caller.session ?? '')
    },

    async onTopic(caller: Caller, topic: string) {
      // The name is written into the SQL text itself, so it has to pass through `literal`.
      const name = literal(topic.replace(/^realtime:/, ''))
      if (!caller.user) return { hears: false, speaks: false }
      const [rights] = await query<{ hears: boolean; speaks: boolean }>(
        `${asCaller(caller)} select private.may_hear(${name}) as hears, private.may_speak(${name}) as speaks`,
      ).catch((error: unknown) => {
        if (isEndedSession(error)) return [{ hears: false, speaks: false }] // its end is nobody else's
        throw error
      })
      return rights
    },
  }
}
