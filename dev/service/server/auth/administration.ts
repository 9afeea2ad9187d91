/*
 * Builds the account routes that need the service role. One middleware turns other callers away
 * before a handler runs. The handlers read a JSON object, query `auth.users`, and answer with the
 * user's row reshaped by `userAnswer`, except for deletion, which answers with an empty object.
 * Refusals are thrown as `AuthFailure`, since this router has no error handler of its own and
 * leaves them to the app it is mounted in.
 */
import { Hono } from 'hono'
import type { Query } from '../../database/index.ts'
import type { Callers } from '../callers.ts'
import { AuthFailure } from './failure.ts'
import { body } from './body.ts'
import { hashPassword } from './passwords.ts'
import { userAnswer, type UserRow } from './users.ts'

/** What functions do to accounts, with the service key. */
export function administration({
  query,
  callers,
  oneTimeToken,
}: {
  query: Query
  callers: Callers
  oneTimeToken: (user: string) => Promise<string>
}) {
  const admin = new Hono()

  // Registered before the routes because Hono runs handlers in the order of registration: a route
  // placed above it would be open to other roles.
  admin.use(async (context, next) => {
    const caller = await callers.identify(context.req.raw)
    if (caller?.role !== 'service_role')
      throw new AuthFailure(403, 'not_admin', 'Только для функций сервиса.')
    await next()
  })

  admin.get('/users/:id', async (context) => {
    return context.json(
      userAnswer(found(await query('select * from auth.users where id = $1', [context.req.param('id')]))),
    )
  })

  admin.post('/users', async (context) => {
    const { phone, phone_confirm, user_metadata, app_metadata } = await body(context.req.raw)
    // Only a literal `true` confirms the phone; anything else leaves `phone_confirmed_at` null.
    // The insert either returns its row or throws, so `found` isn't needed here.
    const [user] = await query<UserRow>(
      `insert into auth.users (phone, phone_confirmed_at, raw_user_meta_data, raw_app_meta_data)
      values ($1, case when $2 then now() end, $3, $4) returning *`,
      [
        phone ?? null,
        phone_confirm === true,
        JSON.stringify(user_metadata ?? {}),
        JSON.stringify(app_metadata ?? {}),
      ],
    ).catch(refuseTaken)
    return context.json(userAnswer(user))
  })

  admin.put('/users/:id', async (context) => {
    const id = context.req.param('id')
    const { email, phone, password, user_metadata, app_metadata } = await body(context.req.raw)
    // Null stands for "not sent" and keeps the old value. Metadata is merged by top-level key:
    // `{"a":1}` updated with `{"b":2}` holds both, and a key sent again replaces the old one.
    // Giving an email or a phone ends `is_anonymous`, and nothing here sets it back to true.
    const user = found(
      await query(
        `update auth.users set email = coalesce($2, email),
          is_anonymous = is_anonymous and $2 is null and $6::text is null, phone = coalesce($6, phone),
          phone_confirmed_at = case when $6 is null then phone_confirmed_at else now() end,
          email_confirmed_at = case when $2 is null then email_confirmed_at else now() end,
          encrypted_password = coalesce($3, encrypted_password),
          raw_user_meta_data = raw_user_meta_data || $4, raw_app_meta_data = raw_app_meta_data || $5, updated_at = now()
        where id = $1 returning *`,
        [
          id,
          email ?? null,
          typeof password === 'string' ? await hashPassword(password) : null,
          JSON.stringify(user_metadata ?? {}),
          JSON.stringify(app_metadata ?? {}),
          phone ?? null,
        ],
      ).catch(refuseTaken),
    )
    // Setting `not_after` also stops refreshing at once, because `refresh` accepts only sessions
    // where it is null; `/user` still answers during the minute.
    if (password) {
      // whoever signed in with the old one is out, after the moment that this page needs to sign in again
      await query(`update auth.sessions set not_after = now() + interval '1 minute' where user_id = $1`, [id])
    }
    return context.json(userAnswer(user))
  })

  admin.delete('/users/:id', async (context) => {
    found(await query('delete from auth.users where id = $1 returning *', [context.req.param('id')]))
    return context.json({})
  })

  admin.post('/generate_link', async (context) => {
    const { email } = await body(context.req.raw)
    // Despite its name, `hashed_token` carries the token itself: the table holds only the digest,
    // and `/verify` hashes what it receives before looking it up.
    const user = found(await query('select * from auth.users where email = $1', [email]))
    return context.json({
      ...userAnswer(user),
      hashed_token: await oneTimeToken(user.id),
      verification_type: 'magiclink',
      action_link: '',
      email_otp: '',
      redirect_to: '',
    })
  })

  return admin
}

/**
 * 23505 is Postgres' unique violation; other errors pass through unchanged. Returning `never` lets
 * `.catch(refuseTaken)` keep the row type of the query.
 */
function refuseTaken(error: Error & { code?: string }): never {
  if (error.code !== '23505') throw error
  throw new AuthFailure(422, 'phone_exists', 'Этот адрес или номер уже занят.')
}

/**
 * Turns an empty result into a 404. That is why the delete has `returning *`: without it, no rows
 * would come back even for a user who was deleted.
 */
function found(rows: unknown[]) {
  const [user] = rows as UserRow[]
  if (!user) throw new AuthFailure(404, 'user_not_found', 'Такого пользователя нет.')
  return user
}
