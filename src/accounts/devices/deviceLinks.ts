// Letting a further computer into a profile by a code that is shown on one of its computers. The service decides when
// a code is over: clocks of computers may be wrong.
import type { SupabaseClient } from '@supabase/supabase-js'

import { toBase64 } from '../../messaging/crypto/index.ts'
import type { Foundation } from '../../messaging/foundation.ts'
import { answer } from '../../service/requests.ts'
import type { TextStore } from '../../service/surroundings.ts'
import type { Profiles } from '../session/profiles.ts'
import type { Session } from '../session/session.ts'
import { items } from '../storedItems.ts'
import { readDeviceLinkCode } from './codes.ts'
import { openLinkPayload, sealLinkPayload } from './linkPayload.ts'
import type { DeviceLinkClaim, DeviceLinkOffer, KeyTransfer } from './types.ts'

/**
 * What the service gives out for letting one computer in. The token hash and its type travel
 * sealed to the new computer, which trades them for a session in `enter`.
 */
type Prepared = { userId: string; tokenHash: string; verificationType: string; expiresAt: string }

export type DeviceLinks = ReturnType<typeof createDeviceLinks>

/**
 * The steps alternate between two computers: the owner creates an offer, the new one claims it
 * with the typed code, the owner approves the claimed offer, and the new one finishes with the
 * approved one. Callers carry the offers from step to step, so both `approve` and `enter` check
 * the state before they touch anything.
 */
export function createDeviceLinks({
  backend,
  foundation: { identity, device, keys },
  session,
  profiles,
  secure,
}: {
  backend: SupabaseClient
  foundation: Pick<Foundation, 'identity' | 'device' | 'keys'>
  session: Session
  profiles: Profiles
  secure: TextStore
}) {
  async function ask<T extends object>(name: string, parameters?: object): Promise<T> {
    return record<T>(name, await answer(backend.rpc(name, parameters)))
  }

  async function prepare(requestId: string): Promise<Prepared> {
    const { data, error } = await backend.functions.invoke('prepare-device-link', { body: { requestId } })
    // `invoke` hands a failure back instead of throwing it, so it has to be looked at here.
    if (error) throw error
    return record('prepare-device-link', data)
  }

  const cancelDeviceLinkOffer = (requestId: string) =>
    ask<{ state: string }>('cancel_device_link', { target_request_id: requestId })

  async function approve(userId: string, offer: DeviceLinkOffer): Promise<KeyTransfer> {
    const { requestId, state, deviceId, deviceName, devicePublicKey } = offer
    // An offer that nobody has claimed yet names no device, and without its public key there is
    // nothing to seal for.
    if (state !== 'claimed' || !deviceId || !deviceName || !devicePublicKey)
      throw new Error('Device link is not ready for approval')
    const prepared = await prepare(requestId)
    // Otherwise this profile's keys would travel together with a sign-in to another one.
    if (prepared.userId !== userId) throw new Error('The prepared profile does not match')
    const linked = { id: deviceId, name: deviceName, publicKey: devicePublicKey }
    // Before the approval, for two reasons: the counts are sent along with it, and the new
    // computer may come for its chats as soon as the state is `approved`.
    const copied = await keys.shareConversationKeysWithLinkedDevice(userId, linked)
    // Having no backup key here is no obstacle: the payload then goes without, and `enter` stores
    // none.
    const backupKey = (await secure.get(items.backupKey(userId))) ?? undefined
    const payload = { version: 1 as const, ...prepared, deviceId, backupKey }
    // Sealed for the public key that came with the claim. The new computer opens it with the
    // private half, which it made in `claimDeviceLink`.
    const sealed = await sealLinkPayload(payload, { requestId, devicePublicKey })
    await ask('approve_device_link', {
      target_request_id: requestId,
      encrypted_ephemeral_public_key: sealed.ephemeralPublicKey,
      encrypted_payload: sealed.ciphertext,
      encrypted_nonce: sealed.nonce,
      encrypted_aad: sealed.aad,
      encrypted_version: sealed.version,
      copied_key_count: copied.transferred,
      available_key_count: copied.total,
    })
    // Last, so that an approval that fails doesn't leave this profile marked as linked.
    await secure.set(items.isLinked(userId), '1')
    return copied
  }

  async function enter({ requestId, claimSecret, deviceId }: DeviceLinkClaim, offer: DeviceLinkOffer) {
    if (offer.state !== 'approved' || offer.payloadVersion !== 1)
      throw new Error('The phone has not approved this computer yet')
    // The offer must be for the id that this claim drew, as the copies of the keys were sealed for
    // that one.
    if (offer.deviceId !== deviceId) throw new Error('The approved device does not match this computer')
    // Has to be the pair from the claim. Were it cleared in between, a new one would be made here
    // and the payload would stay shut.
    const { privateKey } = await identity.getOrCreateDeviceIdentity()
    const payload = await openLinkPayload(offer, deviceId, privateKey)
    const { userId, tokenHash, verificationType, backupKey } = payload

    // All copies were sealed for this very id, so it must be known before anything asks for them.
    await device.setTransferredDeviceId(userId, deviceId)
    const { data, error } = await backend.auth.verifyOtp({
      token_hash: tokenHash,
      type: verificationType,
    })
    // One check for two cases. After an error there is no user, so `undefined` differs from the
    // id; with a user of another profile a session has begun and must be ended as well. In both
    // the device id noted above is taken back.
    if (data.user?.id !== userId) {
      await device.clearLocalDeviceId(userId)
      if (data.user) await session.end()
      throw error ?? new Error('The prepared profile does not match')
    }
    await secure.set(items.isLinked(userId), '1')
    // Kept only now that the session is known to belong to this profile.
    if (backupKey) await secure.set(items.backupKey(userId), backupKey)
    // The computer is signed in already, so a profile that can't be read, or isn't found, must not
    // spoil it: a sketch made from the user will do.
    const profile = (await profiles.read(data.user).catch(() => null)) ?? (await profiles.sketch(data.user))
    session.show({ ...profile, isLinkedProfile: true })
    // From here on this computer is in; a request that stays open runs out by itself.
    await ask('consume_device_link', { target_request_id: requestId, claim_secret: claimSecret }).catch(
      () => {},
    )
    return { transferred: offer.transferredKeyCount, total: offer.totalKeyCount }
  }

  // The latest approval, finished or not. It starts out resolved, so that the first offer has
  // nothing to wait for.
  let approving: Promise<unknown> = Promise.resolve()

  return {
    /** On a computer that is signed in: */
    async createDeviceLinkOffer() {
      await approving.catch(() => {}) // a new code ends the old one, and whoever is just being let in with it
      return ask<DeviceLinkOffer>('create_device_link')
    },
    getOwnedDeviceLink: (requestId: string) =>
      ask<DeviceLinkOffer>('get_owned_device_link', { target_request_id: requestId }),
    cancelDeviceLinkOffer,
    /** Gives the new computer every chat. One that fails lets nobody in. */
    async approveDeviceLinkOffer(userId: string, offer: DeviceLinkOffer): Promise<KeyTransfer> {
      const approval = approve(userId, offer)
      // Set before the first `await`, so an offer asked for right after this call already finds it
      // and waits.
      approving = approval
      try {
        return await approval
      } catch (error) {
        // Takes the request back, since the keys may have been copied by then. If that fails too,
        // the caller still gets the first error, which says what went wrong.
        await cancelDeviceLinkOffer(offer.requestId).catch(() => {})
        throw error
      }
    },

    /** On the new one: */
    async claimDeviceLink(typed: string): Promise<DeviceLinkClaim> {
      // Before anything is cleared: a code such as `AB12 CD34` has only eight digits and throws
      // while the old key pair is still there.
      const code = readDeviceLinkCode(typed)
      await identity.clearDeviceIdentity() // whoever signed out here before keeps a pair in their backup
      const { publicKey } = await identity.getOrCreateDeviceIdentity()
      // Both are drawn here and returned with the claim. The id is what the owner seals for, and
      // the secret goes along with each later request about this claim.
      const mine = {
        deviceId: crypto.randomUUID(),
        claimSecret: toBase64(crypto.getRandomValues(new Uint8Array(32))),
      }
      const claimed = await ask<Pick<DeviceLinkClaim, 'requestId' | 'ownerHandle' | 'expiresAt'>>(
        'claim_device_link',
        {
          link_code: code,
          target_device_id: mine.deviceId,
          target_public_key: toBase64(publicKey),
          target_device_name: 'Компьютер',
          claim_secret: mine.claimSecret,
        },
      )
      return { ...claimed, ...mine }
    },
    getClaimedDeviceLink: ({ requestId, claimSecret }: DeviceLinkClaim) =>
      ask<DeviceLinkOffer>('get_claimed_device_link', {
        target_request_id: requestId,
        claim_secret: claimSecret,
      }),
    /** Signs this computer in. */
    finishDeviceLink: (claim: DeviceLinkClaim, offer: DeviceLinkOffer): Promise<KeyTransfer> =>
      session.flow(() => enter(claim, offer)),
  }
}

/**
 * Makes sure of an object and no more: the fields are taken on trust from `T`. `null` and arrays
 * need tests of their own, because `typeof` calls them objects too.
 */
function record<T extends object>(name: string, value: unknown): T {
  if (!value || typeof value !== 'object' || Array.isArray(value))
    throw new Error(`${name}: invalid server response`)
  return value as T
}
