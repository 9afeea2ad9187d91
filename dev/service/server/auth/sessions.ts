/*
 * Starts, refreshes and ends sessions kept in `auth.sessions`. Beginning and refreshing both
 * finish in `answer`, which loads the user and issues a signed access token together with a
 * refresh token. The column `refreshed` is the shared state: it counts up with each refresh, and
 * comparing it with the number inside a refresh token shows whether that token is current, one
 * behind or older.
 */
import { createHmac, timingSafeEqual } from 'node:crypto'
import type { Database } from '../../database/index.ts'
import { ACCESS_SECONDS, type Callers } from '../callers.ts'
import { AuthFailure } from './failure.ts'
import { userAnswer, type UserRow } from './users.ts'

type Session = { id: string; user_id: string; refreshed: number }

/** Sessions and their tokens. A refresh token is the session's id, a number and a signature over both. */
export function createSessions({
  database,
  callers,
  secret,
}: {
  database: Database
  callers: Callers
  secret: string
}) {
  const sign = (id: string, turn: number) =>
    createHmac('sha256', secret).update(`refresh:${id}:${turn}`).digest('base64url')

  // Reads the user anew each time, so changed metadata, email or phone reach the access token at
  // the next refresh. The refresh token follows from the row and the secret alone, so the same row
  // gives the same token again.
  async function answer({ id, user_id, refreshed }: Session) {
    const [row] = await database.query<UserRow>('select * from auth.users where id = $1', [user_id])
    const user = userAnswer(row)
    const access_token = await callers.accessToken({
      sub: user.id,
      role: 'authenticated',
      session_id: id,
      is_anonymous: user.is_anonymous,
      email: user.email,
      phone: user.phone,
      app_metadata: user.app_metadata,
      user_metadata: user.user_metadata,
    })
    return {
      access_token,
      token_type: 'bearer',
      expires_in: ACCESS_SECONDS,
      expires_at: Math.floor(Date.now() / 1000) + ACCESS_SECONDS,
      refresh_token: `${id}.${refreshed}.${sign(id, refreshed)}`,
      user,
    }
  }

  return {
    async begin(user: string) {
      const [session] = await database.query<Session>(
        'insert into auth.sessions (user_id) values ($1) returning id, user_id, refreshed',
        [user],
      )
      return answer(session)
    },

    async refresh(token: string) {
      const [id = '', number = '', signature = ''] = token.split('.')
      const turn = Number(number)
      const expected = Buffer.from(sign(id, turn))
      const given = Buffer.from(signature)
      const gone = new AuthFailure(400, 'refresh_token_not_found', 'Сессия закончилась. Войдите ещё раз.')
      // The lengths are compared first because `timingSafeEqual` throws when they differ. Past
      // this line, id and number are known to have been signed with this secret, before any query
      // runs.
      if (given.length !== expected.length || !timingSafeEqual(given, expected)) throw gone
      // Comparing and counting up in one statement lets only one of two simultaneous requests with
      // the same token advance the session. With `refreshed` at 4, token 4 sets it to 5 and the
      // answer carries token 5; the second request matches no row and goes on below.
      const [next] = await database.query<Session>(
        `update auth.sessions set refreshed = refreshed + 1, updated_at = now()
        where id = $1 and refreshed = $2 and not_after is null returning id, user_id, refreshed`,
        [id, turn],
      )
      if (next) return answer(next)
      // A page that crashed before it stored the new token comes back with the one before: it gets the new one
      // again. Anything older was copied from somewhere.
      const [session] = await database.query<Session>(
        'select id, user_id, refreshed from auth.sessions where id = $1 and not_after is null',
        [id],
      )
      if (!session) throw gone
      // With `refreshed` at 5, token 4 gets token 5 once more without counting up. Token 3 fails
      // the test, and the whole session is deleted, so the holder of token 5 is signed out as
      // well.
      if (session.refreshed === turn + 1) return answer(session)
      await database.query('delete from auth.sessions where id = $1', [id])
      throw new AuthFailure(400, 'refresh_token_already_used', 'Сессия закончилась. Войдите ещё раз.')
    },

    async end(session: string, scope: string) {
      // a computer that was signed out from afar ends nobody else's
      const others = `user_id = (select user_id from auth.sessions where id = $1
        and not exists (select from private.ended_sessions where session_id = $1))`
      // For a session listed in `private.ended_sessions` the subquery gives null, which equals no
      // `user_id`: 'global' then deletes just that session, and 'others' deletes nothing. A scope
      // not named here, such as 'local', ends only the session itself.
      const which = { global: `id = $1 or ${others}`, others: `id <> $1 and ${others}` }[scope] ?? 'id = $1'
      await database.query(`delete from auth.sessions where ${which}`, [session])
    },
  }
}
