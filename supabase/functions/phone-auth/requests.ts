import { countAttempt } from '../_platform/attempts.ts'
import { type Call, identify, Refusal } from '../_platform/function.ts'
import { bare, phoneIn, recipientOf } from './numbers.ts'

export type PhoneRequest = {
  id: string
  purpose: 'login' | 'link'
  phone: string
  state: 'waiting' | 'verified' | 'completed' | 'cancelled' | 'expired'
  owner_id: string | null
  device_id: string
}

/** Without what is easily confused when somebody copies it by hand. */
const LETTERS = '23456789ABCDEFGHJKLMNPQRSTUVWXYZ'

function createCode() {
  const letters = Array.from(crypto.getRandomValues(new Uint8Array(10)), (byte) => LETTERS[byte % 32])
  return letters.join('')
}

const messageWith = (code: string) => `TALVEK ${code.match(/.{1,4}/g)!.join(' ')}`

/** Tells what has to be texted, and where to. */
export async function start(call: Call, request: Request) {
  const { body, platform } = call
  const recipient = recipientOf(platform)
  if (!recipient) throw new Refusal(400, 'unavailable')
  const phone = phoneIn(body)
  const isLink = body['purpose'] === 'link'
  const caller = isLink ? await identify(call, request) : undefined
  if (caller?.phone) throw new Refusal(409, 'phone_already_linked')
  const device = isLink ? [null, null, null] : await deviceIn(call)
  await countAttempt(
    platform,
    { [`phone:address:${platform.addressOf(request)}`]: 30 },
    { refusal: 'rate_limited' },
  )

  const code = createCode()
  const secret = btoa(String.fromCharCode(...crypto.getRandomValues(new Uint8Array(32))))
  const [{ id, expires_at }] = await platform.query<{ id: string; expires_at: string }>(
    `insert into private.phone_requests
      (purpose, phone, code, secret_hash, owner_id, device_id, device_name, device_public_key)
    values ($1, $2, $3, sha256(convert_to($4, 'UTF8')), $5, $6, $7, $8)
    returning id, to_jsonb(expires_at) #>> '{}' as expires_at`,
    [isLink ? 'link' : 'login', phone, code, secret, caller?.id ?? null, ...device],
  )
  const message = messageWith(code)
  platform.awaitText?.({ from: phone, to: recipient, text: message })
  return { id, secret, phone, recipient, message, expiresAt: expires_at, purpose: isLink ? 'link' : 'login' }
}

/** The same rules as for a computer that is linked by a code. */
async function deviceIn({ body, platform }: Call) {
  const { deviceId, deviceName, publicKey } = body
  const fits =
    typeof deviceId === 'string' &&
    typeof deviceName === 'string' &&
    /^.{1,200}$/u.test(deviceName) &&
    /^[A-Za-z0-9+/]{43}=$/.test(String(publicKey))
  const isTaken =
    fits && (await platform.query('select from public.devices where id = $1', [deviceId])).length > 0
  if (!fits || isTaken) throw new Refusal(400, 'unavailable')
  return [deviceId, deviceName, publicKey]
}

/** Whoever knows the secret is the computer that asked. Over is what the service says is over. */
export async function find({ body, platform }: Call): Promise<PhoneRequest> {
  const [found] = await platform.query<PhoneRequest>(
    `select id, purpose, phone, owner_id, device_id,
      case when state <> 'cancelled' and expires_at <= now() then 'expired' else state end as state
    from private.phone_requests where id::text = $1 and secret_hash = sha256(convert_to($2, 'UTF8'))`,
    [String(body['id']), String(body['secret'])],
  )
  if (!found) throw new Refusal(410, 'expired')
  return found
}

export const status = async (call: Call) => ({ state: (await find(call)).state })

export async function cancel(call: Call) {
  const { id } = await find(call)
  await call.platform.query(`update private.phone_requests set state = 'cancelled' where id = $1`, [id])
  await call.platform.query('select private.close_link($1)', [id])
  return {}
}

/** A text has come in: whoever was shown these words owns the number that sent them. */
export async function confirm({ query }: Call['platform'], { from, text }: { from: string; text: string }) {
  const code = /TALVEK([2-9A-HJ-NP-Z]{10})/.exec(text.toUpperCase().replaceAll(/[^A-Z\d]/g, ''))?.[1]
  // time enough to go on, also when it came in the last moment
  await query(
    `update private.phone_requests set state = 'verified', expires_at = now() + interval '10 minutes'
    where code = $1 and phone = $2 and state = 'waiting' and expires_at > now()`,
    [code ?? '', `+${bare(from.replaceAll(/[^\d+]/g, ''))}`],
  )
}
