/*
 * Answers sign-up, sign-in, refresh, link verification, user lookup and sign-out. A request first
 * needs an `apikey` header that `callers` recognises; the handlers then check their input in the
 * database and leave issuing tokens to `createSessions`. Refusals are thrown, from here, the
 * sessions or the mounted admin routes, and a single error handler turns them into the JSON that
 * the client reads. One-time tokens link two paths: the admin routes have them made here, and
 * `/verify` uses them up.
 */
import { createHash, randomBytes } from 'node:crypto'
import { Hono } from 'hono'
import type { Database } from '../../database/index.ts'
import type { Callers } from '../callers.ts'
import { report } from '../report.ts'
import { administration } from './administration.ts'
import { body, record, unreadable } from './body.ts'
import { AuthFailure } from './failure.ts'
import { passwordFits } from './passwords.ts'
import { createSessions } from './sessions.ts'
import { userAnswer, type UserRow } from './users.ts'

/**
 * Counted in characters of the JSON text. The metadata is copied into each access token that
 * `createSessions` issues, so this also bounds the length of the request headers.
 */
const LONGEST_METADATA = 8_000

/** Accounts and sessions as the public client's auth part asks for them. */
export function createAuth({
  database,
  callers,
  secret,
}: {
  database: Database
  callers: Callers
  secret: string
}) {
  const { query } = database
  const sessions = createSessions({ database, callers, secret })
  const auth = new Hono()

  auth.use(async (context, next) => {
    // the client sends its session along, run out or not: only the key matters to most paths
    if (!(await callers.byToken(context.req.header('apikey') ?? ''))) {
      throw new AuthFailure(401, 'no_authorization', 'Запрос без ключа сервиса.')
    }
    await next()
  })

  auth.post('/signup', async (context) => {
    const { data, email, phone } = await body(context.req.raw)
    if (email || phone)
      throw new AuthFailure(422, 'email_provider_disabled', 'Регистрация по почте не ведётся.')
    const told = record(data)
    // it goes along with every request of the account
    if (JSON.stringify(told).length > LONGEST_METADATA) throw unreadable()
    // Both names may be absent, but null is refused too, since its `typeof` is 'object'.
    for (const name of ['handle', 'display_name']) {
      if (!['string', 'undefined'].includes(typeof told[name])) throw unreadable()
    }
    // SQLSTATE class 23 covers constraint violations such as a duplicate, and P0001 is what a
    // plain `raise exception` in PL/pgSQL gives. Other errors go on to `onError` as they are.
    const [user] = await query<UserRow>(
      'insert into auth.users (raw_user_meta_data, is_anonymous) values ($1, true) returning *',
      [JSON.stringify(told)],
    ).catch((error: Error & { code?: string }) => {
      // the profile is made in the same step: its handle is taken or not allowed
      if (error.code?.startsWith('23') || error.code === 'P0001') {
        throw new AuthFailure(422, 'validation_failed', 'Этот логин занят или не подходит.')
      }
      throw error
    })
    return context.json(await sessions.begin(user.id))
  })

  auth.post('/token', async (context) => {
    const { refresh_token, email, password } = await body(context.req.raw)
    // The refresh token proves itself by its signature, so any accepted key will do here. A
    // missing one becomes the text 'undefined', which has no signature part and gets the 400 of an
    // ended session.
    if (context.req.query('grant_type') === 'refresh_token') {
      return context.json(await sessions.refresh(String(refresh_token)))
    }
    // passwords are tried only by functions, which count the attempts
    const caller = await callers.byToken(context.req.header('apikey')!)
    // The role is taken from the `apikey` header alone, which the middleware has already required;
    // a bearer token makes no difference here.
    if (context.req.query('grant_type') !== 'password' || caller?.role !== 'service_role') {
      throw new AuthFailure(403, 'not_admin', 'Так войти нельзя.')
    }
    const [user] = await query<UserRow>('select * from auth.users where email = $1', [String(email)])
    // Checked even when no user was found, so an unknown email and a wrong password take the same
    // path to the same answer.
    if (!(await passwordFits(String(password), user?.encrypted_password))) {
      throw new AuthFailure(400, 'invalid_credentials', 'Неверный логин или пароль.')
    }
    return context.json(await sessions.begin(user.id))
  })

  auth.post('/verify', async (context) => {
    const { token_hash } = await body(context.req.raw)
    // Deleting and checking in one statement makes the token single-use: of two simultaneous
    // requests, only one gets the row from `delete`. The age is tested afterwards, so a token 11
    // minutes old is deleted as well, but the update matches nothing and the answer is 403.
    // `coalesce` keeps the time of the first confirmation.
    const [token] = await query<{ user_id: string }>(
      `with gone as (delete from auth.one_time_tokens where token_hash = $1 returning user_id, created_at)
      update auth.users u set email_confirmed_at = coalesce(email_confirmed_at, now()) from gone
      where u.id = gone.user_id and gone.created_at > now() - interval '10 minutes' returning u.id as user_id`,
      [digest(String(token_hash))],
    )
    if (!token) throw new AuthFailure(403, 'otp_expired', 'Ссылка для входа устарела или уже использована.')
    return context.json(await sessions.begin(token.user_id))
  })

  auth.get('/user', async (context) => {
    const caller = await callers.identify(context.req.raw)
    // The public key and the service key identify a caller without a session, so they end here
    // too.
    if (!caller?.session) throw new AuthFailure(401, 'bad_jwt', 'Сессия закончилась. Войдите ещё раз.')
    // An access token stays valid by signature until it expires, even after a sign-out. Joining
    // the session's row is what notices that it was deleted or has passed `not_after`.
    const [user] = await query<UserRow>(
      `select u.* from auth.users u join auth.sessions s on s.user_id = u.id
      where s.id = $1 and (s.not_after is null or s.not_after > now())`,
      [caller.session],
    )
    if (!user) {
      // Tells an ended session from a deleted account, by the user id in the token.
      const [owner] = await query('select id from auth.users where id = $1', [caller.user])
      const code = owner ? 'session_not_found' : 'user_not_found'
      throw new AuthFailure(403, code, 'Сессия закончилась. Войдите ещё раз.')
    }
    return context.json(userAnswer(user))
  })

  auth.post('/logout', async (context) => {
    const caller = await callers.identify(context.req.raw)
    if (!caller?.session) throw new AuthFailure(401, 'bad_jwt', 'Сессия уже закончилась.')
    await sessions.end(caller.session, context.req.query('scope') ?? 'global')
    return context.body(null, 204)
  })

  // Mounted below the middleware, so the admin routes need a recognised `apikey` as well as the
  // service role.
  auth.route('/admin', administration({ query, callers, oneTimeToken }))

  auth.onError((error, context) => {
    // SQLSTATE class 22 holds data errors, such as 22P02 for a malformed uuid in a path. They are
    // the request's fault, so they become a 400 instead of a reported 500.
    const isUnreadable = (error as { code?: string }).code?.startsWith('22') // a value that no text or id can be
    const failure = isUnreadable ? unreadable() : error
    if (failure instanceof AuthFailure) {
      const { status, code, message } = failure
      return context.json({ code: status, error_code: code, msg: message }, status as 400)
    }
    report('Accounts', error)
    // the client tries again later and keeps its session
    return context.json(
      { code: 500, error_code: 'unexpected_failure', msg: 'Сервис не ответил. Повторите позже.' },
      500,
    )
  })

  // The caller gets the only copy of the token, as the table stores just its digest. A new token
  // doesn't remove earlier ones of the same user.
  async function oneTimeToken(user: string) {
    const token = randomBytes(32).toString('base64url')
    await query(
      `insert into auth.one_time_tokens (user_id, token_type, token_hash) values ($1, 'recovery_token', $2)`,
      [user, digest(token)],
    )
    return token
  }

  return auth
}

/**
 * Unsalted on purpose of lookup: `/verify` finds the row by equality, so the same token must give
 * the same digest. With 32 random bytes as input, guessing is no concern as it would be for
 * passwords.
 */
const digest = (token: string) => createHash('sha256').update(token).digest('base64url')
