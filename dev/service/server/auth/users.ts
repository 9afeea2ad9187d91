/*
 * Describes a row of `auth.users` and turns it into the user object sent to clients. The fields
 * are picked one by one, so `encrypted_password` and other columns stay out of the answer.
 */
import type { Row } from '../../database/index.ts'

export type UserRow = Row & {
  id: string
  email: string | null
  encrypted_password: string | null
  phone: string | null
  phone_confirmed_at: string | null
  raw_app_meta_data: Record<string, unknown>
  raw_user_meta_data: Record<string, unknown>
  is_anonymous: boolean
  created_at: string
  updated_at: string
}

/** A user as the public client knows it. */
export function userAnswer(row: UserRow) {
  const { id, email } = row
  // Postgres' text gets a `T` and a full offset: `2024-01-01 10:00:00+00` becomes
  // `2024-01-01T10:00:00+00:00`. This relies on an offset printed as hours only, as for UTC.
  const [created_at, updated_at] = [isoTime(row.created_at), isoTime(row.updated_at)]
  // Used only for accounts with an email; the others answer with an empty `identities` list.
  const identity = { identity_id: id, id, user_id: id, provider: 'email', created_at, updated_at }
  return {
    id,
    aud: 'authenticated',
    role: 'authenticated',
    email: email ?? '',
    phone: row.phone ?? '',
    phone_confirmed_at: row.phone_confirmed_at ? isoTime(row.phone_confirmed_at) : undefined,
    app_metadata: row.raw_app_meta_data,
    user_metadata: row.raw_user_meta_data,
    identities: email ? [{ ...identity, identity_data: { email, sub: id } }] : [],
    is_anonymous: row.is_anonymous,
    created_at,
    updated_at,
  }
}

/** `2024-01-01 10:00:00.123456+00` as every other answer of the service writes it. */
const isoTime = (time: string) => `${time.replace(' ', 'T')}:00`
