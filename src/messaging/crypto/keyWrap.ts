// A conversation key travels sealed to one device's public key, with a key pair made for that one wrap.
import type { EncryptedEnvelope } from '../types.ts'
import { fromBase64, toBase64, toUtf8 } from './bytes.ts'
import { checkFormat, KEY_BYTES, openEnvelope, randomBytes, sealEnvelope } from './envelopes.ts'
import { checkPlace, wrapPlace, type WrapPlace } from './places.ts'
import { sodium } from './sodium.ts'

export type WrappedConversationKey = EncryptedEnvelope & {
  ephemeralPublicKey: string
  recipientId: string
  conversationId: string
}

/** Seals any bytes: the device link sends more than a key this way. */
export function wrapConversationKey(
  key: Uint8Array,
  recipientPublicKey: Uint8Array,
  place: WrapPlace,
): WrappedConversationKey {
  const ephemeral = randomBytes(KEY_BYTES)
  const wrappingKey = deriveWrappingKey(ephemeral, recipientPublicKey, place.conversationId)
  return {
    ...sealEnvelope(key, wrappingKey, wrapPlace(place)),
    ephemeralPublicKey: toBase64(publicKeyOf(ephemeral)),
    recipientId: place.recipientId,
    conversationId: place.conversationId,
  }
}

export function unwrapConversationKey(
  wrapped: WrappedConversationKey,
  privateKey: Uint8Array,
  place: WrapPlace,
): Uint8Array {
  checkFormat(wrapped)
  const aad = checkPlace(wrapped, wrapPlace(place))
  const wrappingKey = deriveWrappingKey(
    privateKey,
    fromBase64(wrapped.ephemeralPublicKey),
    place.conversationId,
  )
  return openEnvelope(wrapped, wrappingKey, aad)
}

export const publicKeyOf = (privateKey: Uint8Array) => sodium().crypto_scalarmult_base(privateKey)

function deriveWrappingKey(privateKey: Uint8Array, publicKey: Uint8Array, conversationId: string) {
  const shared = sodium().crypto_scalarmult(privateKey, publicKey)
  return hkdfSha256(shared, toUtf8(`ruvo:key-wrap:${conversationId}`))
}

/** HKDF-SHA256 without salt, cut to the 32 bytes that one round gives. */
export function hkdfSha256(material: Uint8Array, info: Uint8Array): Uint8Array {
  const extracted = sodium().crypto_auth_hmacsha256(material, new Uint8Array(32))
  const block = new Uint8Array(info.length + 1)
  block.set(info)
  block[info.length] = 1
  return sodium().crypto_auth_hmacsha256(block, extracted)
}
