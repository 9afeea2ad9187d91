/*
 * Stores the caller's address book and their wish to be found, then answers with the people from
 * that book who have an account and let themselves be found. Both inputs are optional and are
 * saved before the matches are read, so the answer already reflects them. Callers without a phone
 * of their own are refused.
 */
import { countAttempt } from '../_platform/attempts.ts'
import { type Call, identify, Refusal } from '../_platform/function.ts'

const MOST_NUMBERS = 2_000

/** Each tells whether a number has an account: an address book changes seldom, a list of guesses all the time. */
const NEW_LISTS_A_DAY = 5

/** Who of those whose numbers the caller has lets themselves be found by them. */
export async function contacts(call: Call, request: Request) {
  const { body, platform } = call
  const caller = await identify(call, request)
  if (!caller.phone) throw new Refusal(409, 'phone_required')
  const { phones, discoverable } = body
  // A missing list leaves the stored one as it is, while an empty list clears it.
  if (phones !== undefined) await keep(call, caller.id, phones)
  if (typeof discoverable === 'boolean') {
    await platform.query(
      `insert into private.phone_settings (user_id, discoverable) values ($1, $2)
      on conflict (user_id) do update set discoverable = excluded.discoverable`,
      [caller.id, discoverable],
    )
  }
  const [settings] = await platform.query<{ discoverable: boolean }>(
    'select discoverable from private.phone_settings where user_id = $1',
    [caller.id],
  )
  // Contacts are stored with the plus and accounts without it, so substr drops the first
  // character: +79005550142 finds 79005550142. The inner join on settings leaves out whoever has
  // never chosen to be found.
  const matches = await platform.query(
    `select u.id as user_id, c.phone, p.display_name
    from private.phone_contacts c
    join auth.users u on u.phone = substr(c.phone, 2) and u.phone_confirmed_at is not null
    join private.phone_settings s on s.user_id = u.id and s.discoverable
    join public.profiles p on p.id = u.id
    where c.user_id = $1 and u.id <> $1 order by p.display_name, u.id`,
    [caller.id],
  )
  return { matches, discoverable: settings?.discoverable ?? false }
}

async function keep({ platform }: Call, owner: string, phones: unknown) {
  // Numbers must come ready in international form, a plus and 8 to 15 digits; one bad entry
  // refuses the whole list.
  const areNumbers =
    Array.isArray(phones) &&
    phones.length <= MOST_NUMBERS &&
    phones.every((phone) => /^\+[1-9]\d{7,14}$/.test(String(phone)))
  if (!areNumbers) throw new Refusal(400, 'invalid_contacts')
  // True if at least one number is not stored yet. Sending the same list again, or a shorter one,
  // does not count against the daily limit.
  const [{ has_new }] = await platform.query<{ has_new: boolean }>(
    `select exists (select unnest($2::text[]) except select phone from private.phone_contacts where user_id = $1) as has_new`,
    [owner, phones],
  )
  if (has_new) {
    const limits = { [`contacts:${owner}`]: NEW_LISTS_A_DAY }
    await countAttempt(platform, limits, { refusal: 'rate_limited', within: '1 day' })
  }
  // Replaces the list in one transaction by taking out what is missing from the new one and adding
  // the rest. The conflict clause passes over numbers that were kept and those named twice.
  await platform.transaction(async (query) => {
    await query('delete from private.phone_contacts where user_id = $1 and phone <> all ($2)', [
      owner,
      phones,
    ])
    await query(
      'insert into private.phone_contacts (user_id, phone) select $1, unnest($2::text[]) on conflict do nothing',
      [owner, phones],
    )
  })
}
