import pg from 'pg'
import type { Caller } from './callers.ts'

/** Postgres ends a statement at the first NUL: nothing with one becomes part of it. */
export function literal(value: string) {
  if (value.includes('\0')) throw Object.assign(new Error('A text holds a NUL.'), { code: '22021' })
  return pg.escapeLiteral(value)
}
export const identifier = (name: string) => pg.escapeIdentifier(name)

/** Nobody by this name exists: the statement that follows fails, which is what a session that ended must get. */
const NOBODY = 'ended session'

/** Goes before a statement, which then runs under the caller's own rights. */
export function asCaller({ role, claims, session }: Caller) {
  const named = session
    ? `(select coalesce((select 'authenticated' from auth.sessions where id = ${literal(session)}
        and (not_after is null or not_after > now())), '${NOBODY}'))`
    : `'${role}'`
  return `select set_config('role', ${named}, true), set_config('request.jwt.claims', ${literal(claims)}, true);`
}

export const isEndedSession = (error: unknown) =>
  error instanceof Error && error.message.includes(`"${NOBODY}"`)
