// What the owner's computer hands to the new one. It travels through the service, sealed to the new one's own key.
import {
  fromBase64,
  fromUtf8,
  ready,
  toUtf8,
  unwrapConversationKey,
  wrapConversationKey,
} from '../../messaging/crypto/index.ts'
import type { DeviceLinkOffer } from './types.ts'

type DeviceLinkPayload = {
  version: 1
  userId: string
  /** Signs in once. */
  tokenHash: string
  verificationType: string
  deviceId: string
  expiresAt: string
  /** Opens the key backup, so that chats begun on the new computer get into it. */
  backupKey?: string | undefined
}

/** The wrap is bound to this one request, as a key's is to its chat. */
const place = (requestId: string, recipientId: string) => ({
  conversationId: `device-link:${requestId}`,
  recipientId,
})

export async function sealLinkPayload(
  payload: DeviceLinkPayload,
  { requestId, devicePublicKey }: { requestId: string; devicePublicKey: string },
) {
  await ready()
  const bytes = toUtf8(JSON.stringify(payload))
  return wrapConversationKey(bytes, fromBase64(devicePublicKey), place(requestId, payload.deviceId))
}

export async function openLinkPayload(
  offer: DeviceLinkOffer,
  deviceId: string,
  privateKey: Uint8Array,
): Promise<DeviceLinkPayload> {
  const { requestId, payloadEphemeralPublicKey, payloadCiphertext, payloadNonce, payloadAad } = offer
  if (!payloadEphemeralPublicKey || !payloadCiphertext || !payloadNonce || !payloadAad)
    throw new Error('The phone has not approved this computer yet')
  await ready()
  const wrapped = {
    algorithm: 'XChaCha20-Poly1305' as const,
    version: 1 as const,
    ciphertext: payloadCiphertext,
    nonce: payloadNonce,
    aad: payloadAad,
    ephemeralPublicKey: payloadEphemeralPublicKey,
    ...place(requestId, deviceId),
  }
  const opened = unwrapConversationKey(wrapped, privateKey, place(requestId, deviceId))
  const payload = JSON.parse(fromUtf8(opened)) as DeviceLinkPayload
  if (payload.version !== 1 || payload.deviceId !== deviceId || !payload.userId || !payload.tokenHash)
    throw new Error('The encrypted device link payload is invalid')
  return payload
}
