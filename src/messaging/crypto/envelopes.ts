/*
 * Turns texts and small byte arrays into envelopes of base64 fields and back. Each encrypting
 * function names the place of its record, and `sealEnvelope` binds that place to the ciphertext as
 * additional data. The way back checks the format first, then the place, and only then deciphers.
 * The cipher library must be ready beforehand, since nothing here waits for it.
 */
import type { EncryptedEnvelope } from '../types.ts'
import { fromBase64, fromUtf8, toBase64, toUtf8 } from './bytes.ts'
import {
  attachmentPlace,
  checkPlace,
  checkTitlePlace,
  messagePlace,
  titlePlace,
  type MessagePlace,
} from './places.ts'
import { sodium } from './sodium.ts'

export const KEY_BYTES = 32
export const NONCE_BYTES = 24
export const TAG_BYTES = 16

/** An attachment sealed as a whole; nonce and additional data are base64. */
export type SealedBytes = { ciphertext: Uint8Array; nonce: string; aad: string }

/**
 * `getRandomValues` throws above 65536 bytes, so this suits keys and nonces, not file contents.
 */
export const randomBytes = (length: number): Uint8Array<ArrayBuffer> =>
  crypto.getRandomValues(new Uint8Array(length))

/** One for each conversation, shared by every device of every member. */
export const createConversationKey = () => randomBytes(KEY_BYTES)

/**
 * The tag is appended: 5 bytes of text give 21.
 */
export const seal = (plain: Uint8Array, key: Uint8Array, nonce: Uint8Array, aad: Uint8Array) =>
  sodium().crypto_aead_xchacha20poly1305_ietf_encrypt(plain, aad, null, nonce, key)

/**
 * Throws when the tag does not match, so a wrong key, nonce or additional data never yields bytes.
 */
export const open = (sealed: Uint8Array, key: Uint8Array, nonce: Uint8Array, aad: Uint8Array) =>
  sodium().crypto_aead_xchacha20poly1305_ietf_decrypt(null, sealed, aad, nonce, key)

export function encryptMessage(text: string, key: Uint8Array, place: MessagePlace): EncryptedEnvelope {
  return sealEnvelope(toUtf8(text), key, messagePlace(place))
}

export function decryptMessage(envelope: EncryptedEnvelope, key: Uint8Array, place: MessagePlace): string {
  checkFormat(envelope)
  return fromUtf8(openEnvelope(envelope, key, checkPlace(envelope, messagePlace(place))))
}

/**
 * A title's place holds a fresh UUID that is kept nowhere but in the envelope. That is why
 * `decryptTitle` has no place to pass and `checkTitlePlace` gets the envelope alone.
 */
export function encryptTitle(title: string, key: Uint8Array): EncryptedEnvelope {
  return sealEnvelope(toUtf8(title), key, titlePlace(crypto.randomUUID()))
}

export function decryptTitle(envelope: EncryptedEnvelope, key: Uint8Array): string {
  checkFormat(envelope)
  return fromUtf8(openEnvelope(envelope, key, checkTitlePlace(envelope)))
}

/** In one pass, for small things; a file goes through the bulk sealer. */
export function encryptBytes(bytes: Uint8Array, key: Uint8Array, attachmentId: string): EncryptedEnvelope {
  return sealEnvelope(bytes, key, attachmentPlace(attachmentId))
}

export function decryptBytes(envelope: EncryptedEnvelope, key: Uint8Array, attachmentId: string): Uint8Array {
  checkFormat(envelope)
  return openEnvelope(envelope, key, checkPlace(envelope, attachmentPlace(attachmentId)))
}

export function sealEnvelope(plain: Uint8Array, key: Uint8Array, place: string): EncryptedEnvelope {
  // Fresh for each envelope, so the same text sealed twice looks different. Two texts under one
  // key and nonce would share a keystream and reveal their XOR; 24 random bytes make a repeat
  // negligible.
  const nonce = randomBytes(NONCE_BYTES)
  const aad = toUtf8(place)
  return {
    algorithm: 'XChaCha20-Poly1305',
    version: 1,
    ciphertext: toBase64(seal(plain, key, nonce, aad)),
    nonce: toBase64(nonce),
    aad: toBase64(aad),
  }
}

/** `aad` is what one of the place checks gave back. */
export const openEnvelope = (envelope: EncryptedEnvelope, key: Uint8Array, aad: Uint8Array) =>
  open(fromBase64(envelope.ciphertext), key, fromBase64(envelope.nonce), aad)

/**
 * Accepts just the pair that `sealEnvelope` writes; a new version has to be added in both.
 */
export function checkFormat({ algorithm, version }: EncryptedEnvelope) {
  if (algorithm !== 'XChaCha20-Poly1305' || version !== 1)
    throw new Error('Unsupported encrypted message format')
}
