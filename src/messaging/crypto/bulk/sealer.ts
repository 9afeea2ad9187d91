import { digestOf, fromBase64, toBase64, toUtf8 } from '../bytes.ts'
import { NONCE_BYTES, randomBytes, TAG_BYTES, type SealedBytes } from '../envelopes.ts'
import { hkdfSha256 } from '../keyWrap.ts'
import { attachmentPlace, checkPlace } from '../places.ts'
import { ready, sodium } from '../sodium.ts'
import { createBreathing } from './breathing.ts'
import { applyKeystream, SLICE_BYTES, startTag } from './keystream.ts'
import { createSealingPool, PIECE_BYTES, type StartSealingWorker } from './pool.ts'

export type Sealer = ReturnType<typeof createSealer>

/** Seals and opens whole files without holding the thread. The result is that of sealing in one pass. */
export function createSealer({
  startWorker,
  workers = 4,
}: { startWorker?: StartSealingWorker; workers?: number } = {}) {
  const pool = startWorker && createSealingPool({ start: startWorker, size: workers })

  /** Ciphers the first `length` bytes where they stand. */
  async function cipher(text: Uint8Array, length: number, key: Uint8Array, nonce: Uint8Array) {
    const breathe = createBreathing()
    if (!pool || length <= PIECE_BYTES) {
      for (let at = 0; at < length; at += SLICE_BYTES) {
        const slice = text.subarray(at, Math.min(at + SLICE_BYTES, length))
        applyKeystream(slice, at, key, nonce)
        await breathe()
      }
      return
    }
    let next = 0
    const lane = async () => {
      while (next < length) {
        const offset = next
        next += PIECE_BYTES
        await pool.apply(text, offset, Math.min(PIECE_BYTES, length - offset), key, nonce)
        await breathe()
      }
    }
    await Promise.all(Array.from({ length: pool.width }, lane))
  }

  async function tagOf(text: Uint8Array, key: Uint8Array, nonce: Uint8Array, aad: Uint8Array) {
    const breathe = createBreathing()
    const tag = startTag(key, nonce, aad)
    for (let at = 0; at < text.length; at += SLICE_BYTES) {
      tag.add(text.subarray(at, at + SLICE_BYTES))
      await breathe()
    }
    return tag.finish()
  }

  /** Seals where the text stands. Its last 16 bytes are room for the tag. */
  async function sealInPlace(text: Uint8Array, key: Uint8Array, nonce: Uint8Array, aad: Uint8Array) {
    await ready()
    const length = text.length - TAG_BYTES
    await cipher(text, length, key, nonce)
    text.set(await tagOf(text.subarray(0, length), key, nonce, aad), length)
  }

  async function encryptMediaBytes(plain: Uint8Array, key: Uint8Array, nonce: Uint8Array, aad: Uint8Array) {
    const breathe = createBreathing()
    const sealed = new Uint8Array(plain.length + TAG_BYTES)
    for (let at = 0; at < plain.length; at += SLICE_BYTES) {
      sealed.set(plain.subarray(at, at + SLICE_BYTES), at)
      await breathe()
    }
    await sealInPlace(sealed, key, nonce, aad)
    return sealed
  }

  /** Opens where the text stands: what was handed in is plain afterwards, unless this throws. */
  async function decryptMediaBytes<Buffer extends ArrayBufferLike>(
    sealed: Uint8Array<Buffer>,
    key: Uint8Array,
    nonce: Uint8Array,
    aad: Uint8Array,
  ): Promise<Uint8Array<Buffer>> {
    if (sealed.length < TAG_BYTES) throw new Error('invalid ciphertext')
    await ready()
    const text = sealed.subarray(0, -TAG_BYTES)
    // Nothing is deciphered before the tag has proved that the whole is genuine.
    const expected = await tagOf(text, key, nonce, aad)
    const isGenuine = sodium().memcmp(expected, sealed.subarray(-TAG_BYTES))
    sodium().memzero(expected) // it would make a forgery genuine
    if (!isGenuine) throw new Error('invalid tag')
    await cipher(text, text.length, key, nonce)
    return text
  }

  return {
    encryptMediaBytes,
    decryptMediaBytes,
    sealInPlace,

    async encryptBytesRawAsync(bytes: Uint8Array, key: Uint8Array, attachmentId: string) {
      const nonce = randomBytes(NONCE_BYTES)
      const aad = toUtf8(attachmentPlace(attachmentId))
      const ciphertext = await encryptMediaBytes(bytes, key, nonce, aad)
      return { ciphertext, nonce: toBase64(nonce), aad: toBase64(aad) } satisfies SealedBytes
    },

    /**
     * The same where the file stands, with room for the tag at its end. After an interruption the same file gives the
     * very same bytes, so whatever had arrived before still fits.
     */
    async encryptFileInPlace(text: Uint8Array<ArrayBuffer>, key: Uint8Array, attachmentId: string) {
      const aad = toUtf8(attachmentPlace(attachmentId))
      const nonce = await nonceOf(text.subarray(0, -TAG_BYTES), key, aad)
      await sealInPlace(text, key, nonce, aad)
      return { nonce: toBase64(nonce), aad: toBase64(aad) }
    },

    /** The sealed bytes become the plain ones: a large file is never held twice. */
    async decryptBytesRawAsync(sealed: SealedBytes, key: Uint8Array, attachmentId: string) {
      const aad = checkPlace(sealed, attachmentPlace(attachmentId))
      return decryptMediaBytes(sealed.ciphertext, key, fromBase64(sealed.nonce), aad)
    },

    /** Ends the workers; the next file starts new ones. */
    stop: () => pool?.stop(),
  }
}

/** Follows from key, place and content: no other text ever meets the same nonce. */
async function nonceOf(text: Uint8Array<ArrayBuffer>, key: Uint8Array, aad: Uint8Array<ArrayBuffer>) {
  await ready()
  const library = sodium()
  const state = library.crypto_auth_hmacsha256_init(hkdfSha256(key, toUtf8('ruvo:file-nonce')))
  library.crypto_auth_hmacsha256_update(state, await digestOf(aad))
  for (let at = 0; at < text.length; at += PIECE_BYTES)
    library.crypto_auth_hmacsha256_update(state, await digestOf(text.subarray(at, at + PIECE_BYTES)))
  return library.crypto_auth_hmacsha256_final(state).subarray(0, NONCE_BYTES)
}
