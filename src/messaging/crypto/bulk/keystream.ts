// XChaCha20-Poly1305 taken apart, so that a large file can be sealed piece by piece with the same result as
// in one pass: the keystream can start anywhere, only the tag needs the pieces in order.
import { sodium } from '../sodium.ts'

export const SLICE_BYTES = 65536
const BLOCK_BYTES = 64

/** The library beneath its wrappers, which make a new array for each answer: most of the time went there. */
type Memory = {
  HEAPU8: Uint8Array
  _malloc(length: number): number
  _free(address: number): void
  _crypto_stream_xchacha20_xor_ic(
    ...call: [to: number, from: number, length: number, 0, nonce: number, block: number, 0, key: number]
  ): number
}

/** Ciphers a slice where it stands; it lies `offset` bytes into the text (a multiple of 64). */
export function applyKeystream(slice: Uint8Array, offset: number, key: Uint8Array, nonce: Uint8Array) {
  const memory: Memory = Reflect.get(sodium(), 'libsodium')
  const text = memory._malloc(slice.length + key.length + nonce.length)
  const keyAt = text + slice.length
  const nonceAt = keyAt + key.length
  memory.HEAPU8.set(slice, text)
  memory.HEAPU8.set(key, keyAt)
  memory.HEAPU8.set(nonce, nonceAt)
  // Block 0 makes the key of the tag.
  const block = 1 + offset / BLOCK_BYTES
  memory._crypto_stream_xchacha20_xor_ic(text, text, slice.length, 0, nonceAt, block, 0, keyAt)
  slice.set(memory.HEAPU8.subarray(text, keyAt))
  memory.HEAPU8.fill(0, text, nonceAt + nonce.length)
  memory._free(text)
}

/** The tag of a text that is handed over in pieces, in order. */
export function startTag(key: Uint8Array, nonce: Uint8Array, aad: Uint8Array) {
  const library = sodium()
  const oneTimeKey = library.crypto_stream_xchacha20_xor_ic(new Uint8Array(32), nonce, 0, key)
  const state = library.crypto_onetimeauth_init(oneTimeKey)
  library.memzero(oneTimeKey)
  let length = 0

  const update = (bytes: Uint8Array) => library.crypto_onetimeauth_update(state, bytes)
  const pad = (size: number) => {
    if (size % 16) update(new Uint8Array(16 - (size % 16)))
  }
  update(aad)
  pad(aad.length)

  return {
    add(piece: Uint8Array) {
      update(piece)
      length += piece.length
    },
    /** To be called in any case: it also frees the state. */
    finish(): Uint8Array {
      pad(length)
      const lengths = new DataView(new ArrayBuffer(16))
      lengths.setBigUint64(0, BigInt(aad.length), true)
      lengths.setBigUint64(8, BigInt(length), true)
      update(new Uint8Array(lengths.buffer))
      return library.crypto_onetimeauth_final(state)
    },
  }
}
