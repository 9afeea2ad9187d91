import { fromBase64, toBase64, toUtf8 } from '../bytes.ts'
import { NONCE_BYTES, randomBytes, TAG_BYTES, type SealedBytes } from '../envelopes.ts'
import { attachmentPlace, checkPlace } from '../places.ts'
import { ready, sodium } from '../sodium.ts'
import { createBreathing } from './breathing.ts'
import { SLICE_BYTES, startTag } from './keystream.ts'
import { createSealingPool, type StartSealingWorker } from './pool.ts'

const PIECE_BYTES = 1024 * 1024

export type Sealer = ReturnType<typeof createSealer>

/** Seals and opens whole files without holding the thread. The result is that of sealing in one pass. */
export function createSealer({
  startWorker,
  workers = 4,
}: { startWorker?: StartSealingWorker; workers?: number } = {}) {
  const pool = createSealingPool({ start: startWorker, size: workers })

  async function applyKeystreamTo(
    source: Uint8Array,
    length: number,
    target: Uint8Array,
    key: Uint8Array,
    nonce: Uint8Array,
  ) {
    // Small things aren't worth the way to a worker and back.
    const pieceBytes = startWorker ? PIECE_BYTES : SLICE_BYTES
    const breathe = createBreathing()
    let next = 0
    async function lane() {
      while (next < length) {
        const offset = next
        next += pieceBytes
        const size = Math.min(pieceBytes, length - offset)
        target.set(await pool.apply(source, offset, size, key, nonce), offset)
        await breathe()
      }
    }
    await Promise.all(Array.from({ length: pool.width }, lane))
  }

  async function tagOf(text: Uint8Array, key: Uint8Array, nonce: Uint8Array, aad: Uint8Array) {
    const breathe = createBreathing()
    const tag = startTag(key, nonce, aad)
    try {
      for (let at = 0; at < text.length; at += SLICE_BYTES) {
        tag.add(text.subarray(at, at + SLICE_BYTES))
        await breathe()
      }
    } catch (error) {
      tag.finish()
      throw error
    }
    return tag.finish()
  }

  async function encryptMediaBytes(
    plain: Uint8Array,
    key: Uint8Array,
    nonce: Uint8Array,
    aad: Uint8Array,
  ): Promise<Uint8Array<ArrayBuffer>> {
    await ready()
    const sealed = new Uint8Array(plain.length + TAG_BYTES)
    await applyKeystreamTo(plain, plain.length, sealed, key, nonce)
    sealed.set(await tagOf(sealed.subarray(0, plain.length), key, nonce, aad), plain.length)
    return sealed
  }

  async function decryptMediaBytes(
    sealed: Uint8Array,
    key: Uint8Array,
    nonce: Uint8Array,
    aad: Uint8Array,
  ): Promise<Uint8Array<ArrayBuffer>> {
    if (sealed.length < TAG_BYTES) throw new Error('invalid ciphertext')
    await ready()
    const length = sealed.length - TAG_BYTES
    // Nothing is deciphered before the tag has proved that the whole is genuine.
    const expected = await tagOf(sealed.subarray(0, length), key, nonce, aad)
    if (!sodium().memcmp(expected, sealed.subarray(length))) throw new Error('invalid tag')
    const plain = new Uint8Array(length)
    await applyKeystreamTo(sealed, length, plain, key, nonce)
    return plain
  }

  return {
    encryptMediaBytes,
    decryptMediaBytes,

    /** `again` is the nonce of an earlier sealing of the very same bytes: an interrupted upload goes on with it. */
    async encryptBytesRawAsync(bytes: Uint8Array, key: Uint8Array, attachmentId: string, again?: string) {
      const nonce = again === undefined ? randomBytes(NONCE_BYTES) : fromBase64(again)
      const aad = toUtf8(attachmentPlace(attachmentId))
      const ciphertext = await encryptMediaBytes(bytes, key, nonce, aad)
      return { ciphertext, nonce: toBase64(nonce), aad: toBase64(aad) } satisfies SealedBytes
    },

    async decryptBytesRawAsync(sealed: SealedBytes, key: Uint8Array, attachmentId: string) {
      const aad = checkPlace(sealed, attachmentPlace(attachmentId))
      return decryptMediaBytes(sealed.ciphertext, key, fromBase64(sealed.nonce), aad)
    },

    /** Ends the workers; the next file starts new ones. */
    stop: () => pool.stop(),
  }
}
