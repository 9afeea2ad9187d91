/*
 * Finishes a phone request once its number is confirmed: either the number is added to the account
 * of the signed-in caller, or the computer gets what it needs to enter the account that has the
 * number, which is created if there is none. The request is found by its id and secret, and its
 * purpose picks link or enter. Each step first looks at what is already there, so a repeated call
 * carries on instead of doing the work twice.
 */
import { AccountFailure } from '../_platform/accounts.ts'
import { tokenAlias } from '../_platform/aliases.ts'
import { type Call, identify, Refusal } from '../_platform/function.ts'
import { bare } from './numbers.ts'
import { find, type PhoneRequest } from './requests.ts'

type Owner = { id: string; email: string | null; handle: string; has_password: boolean; is_new: boolean }

/** What follows from a confirmed number. Asked again after a lost answer, it says the same. */
export async function complete(call: Call, request: Request) {
  const found = await find(call)
  if (found.state === 'waiting') throw new Refusal(409, 'retry_later')
  if (found.state !== 'verified' && found.state !== 'completed') throw new Refusal(410, 'expired')
  const result = found.purpose === 'link' ? await link(call, request, found) : await enter(call, found)
  // Comes last: if link or enter throws, the state stays as it was and the page can ask again
  // until the request expires.
  await call.platform.query(`update private.phone_requests set state = 'completed' where id = $1`, [found.id])
  return result
}

async function link(call: Call, request: Request, { owner_id, phone }: PhoneRequest) {
  const caller = await identify(call, request)
  if (caller.id !== owner_id) throw new Refusal(403, 'unauthorized')
  // The same number is let through, because a repeated call finds it already set by the first one;
  // the update below is then skipped.
  if (caller.phone && caller.phone !== bare(phone)) throw new Refusal(409, 'phone_already_linked')
  if (!caller.phone) {
    await call.accounts
      .update(caller.id, { phone: bare(phone), phone_confirm: true })
      .catch(refuseIfTaken('phone_in_use'))
  }
  return { userId: caller.id, created: false, linked: true }
}

/**
 * Makes a handler for catch: a 422 from the accounts service becomes a 409 with the given code,
 * and other errors pass unchanged.
 */
const refuseIfTaken = (code: string) => (error: unknown) => {
  throw error instanceof AccountFailure && error.status === 422 ? new Refusal(409, code) : error
}

async function enter(call: Call, { id, phone, device_id }: PhoneRequest) {
  const { platform, accounts } = call
  let owner = await ownerOf(call, phone)
  if (!owner) {
    // of two at once, one comes too late and asks again
    await accounts
      .create({
        phone: bare(phone),
        phone_confirm: true,
        app_metadata: { ruvo_phone_onboarding_required: true },
      })
      .catch(refuseIfTaken('retry_later'))
    // Read again rather than taken from the answer of create, since handle, has_password and
    // is_new come from the database.
    owner = (await ownerOf(call, phone))!
  }
  // Such an account is entered at once with a one-time token. The token is issued for an email
  // address, so an account without one is given an alias first.
  if (owner.is_new) {
    const email = owner.email ?? tokenAlias(platform)
    if (!owner.email) await accounts.update(owner.id, { email, email_confirm: true })
    const { hashed_token } = await accounts.oneTimeToken(email)
    return { userId: owner.id, created: true, linked: false, tokenHash: hashed_token }
  }

  // A number may change hands, and texts can be forged: old chats open with the password, or from another device.
  const [claim] = await platform.query<{ expires_at: string }>(
    `with made as (
      insert into private.device_links
        (id, owner_id, purpose, code, state, device_id, device_name, device_public_key, claim_secret_hash)
      select id, $2, 'phone', id::text, 'claimed', device_id, device_name, device_public_key, secret_hash
      from private.phone_requests where id = $1
      on conflict (id) do nothing returning expires_at)
    select to_jsonb(expires_at) #>> '{}' as expires_at
    from (select expires_at from made union all select expires_at from private.device_links where id = $1) known`,
    [id, owner.id],
  )
  // The link has the same id as the request, so a repeated call inserts nothing. The query needs
  // both halves of its union: a row inserted in the same statement is not yet visible in the table
  // and comes from "made", while on a repeat "made" is empty and the table has the row.
  return {
    userId: owner.id,
    created: false,
    linked: false,
    recovery: owner.has_password ? 'password' : 'device',
    handle: owner.handle,
    // the computer's own secret of this request is that of the link, too
    deviceClaim: {
      requestId: id,
      claimSecret: String(call.body['secret']),
      deviceId: device_id,
      ownerHandle: owner.handle,
      expiresAt: claim.expires_at,
    },
  }
}

/**
 * Counts only confirmed numbers; an account that merely has the number unconfirmed is not found.
 */
async function ownerOf({ platform }: Call, phone: string): Promise<Owner | undefined> {
  const [owner] = await platform.query<Owner>(
    `select u.id, u.email, p.handle, coalesce(u.encrypted_password, '') <> '' as has_password,
      private.awaits_phone_owner(u.id) as is_new
    from auth.users u join public.profiles p on p.id = u.id
    where u.phone = $1 and u.phone_confirmed_at is not null`,
    [bare(phone)],
  )
  return owner
}
