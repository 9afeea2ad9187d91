/*
 * Runs everything a page can ask about signing in by phone, choosing the function by the action in
 * the body. Actions that need an account identify the caller themselves, because the entry point
 * is open to everybody. Refusals raised underneath are turned into short codes on the way out.
 */
import { type Call, forEverybody, identify, Refusal, text } from '../_platform/function.ts'
import { signInWithPassword } from '../_platform/password-sign-in.ts'
import { complete } from './completion.ts'
import { contacts } from './contacts.ts'
import { bare, phoneIn, recipientOf } from './numbers.ts'
import { cancel, start, status } from './requests.ts'

const actions: Record<string, (call: Call, request: Request) => Promise<object>> = {
  async config({ platform }) {
    const recipient = recipientOf(platform) ?? null
    // A null recipient tells the page that confirming by text is switched off.
    return { enabled: recipient !== null, recipient }
  },
  password,
  start,
  status,
  cancel,
  complete,
  onboard,
  contacts,
}

/** Refusals are codes here: the page has a sentence for each in every language. */
export default forEverybody(async (call, request) => {
  const action = String(call.body['action'])
  if (!Object.hasOwn(actions, action)) throw new Refusal(400, 'unavailable')
  try {
    // The await matters: without it a rejected promise would leave the try block before the catch
    // could translate it.
    return await actions[action](call, request)
  } catch (error) {
    throw error instanceof Refusal && error.status === 401 ? new Refusal(401, 'unauthorized') : error
  }
})

async function password(call: Call, request: Request) {
  try {
    const name = phoneIn(call.body)
    const [person] = await call.platform.query<{ handle: string; email: string | null }>(
      `select p.handle, u.email from auth.users u join public.profiles p on p.id = u.id
      where u.phone = $1 and u.phone_confirmed_at is not null`,
      [bare(name)],
    )
    // The person may be undefined here; an unknown number is left to the sign-in to deal with.
    return await signInWithPassword(call, request, { name, person })
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    // A malformed number, like any refusal but 429, gets the same code, so the code does not tell
    // what was wrong.
    throw new Refusal(error.status, error.status === 429 ? 'rate_limited' : 'password_login_failed')
  }
}

/** The name of somebody who came by phone; with it their account is complete. */
async function onboard(call: Call, request: Request) {
  const { body, platform, accounts } = call
  const caller = await identify(call, request)
  if (!caller.phone) throw new Refusal(409, 'phone_required')
  const claims = JSON.stringify({ sub: caller.id, session_id: caller.session, role: 'authenticated' })
  await platform
    .transaction(async (query) => {
      // The third argument limits the claims to this transaction, so save_profile_name has to be
      // called in the same one, and they don't linger on the connection.
      await query(`select set_config('request.jwt.claims', $1, true)`, [claims])
      await query(`select public.save_profile_name($1, '')`, [text(body, 'name')])
    })
    .catch((error: { code?: string }) => {
      throw error.code === 'P0001' ? new Refusal(400, 'invalid_name') : error
    })
  // Only after the name is saved: an invalid name leaves the flag set, and the page can ask again.
  await accounts.update(caller.id, { app_metadata: { ruvo_phone_onboarding_required: false } })
  return {}
}
