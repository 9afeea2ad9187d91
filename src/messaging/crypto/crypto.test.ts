/*
 * Holds the ciphers against fixed vectors, the piecewise sealer against the one-pass `seal`, and
 * each kind of record against openings in a wrong place. Files are sealed both on this thread and
 * through Node workers, with the same expectations. The sealer opens files where they stand, so a
 * comparison of sealed bytes has to come before the opening that turns them into plain ones.
 */
import { beforeAll, describe, expect, test } from 'vitest'

import { startNodeWorker } from './bulk/nodeWorker.ts'
import { open, seal } from './envelopes.ts'
import {
  createConversationKey,
  createSealer,
  decryptBytes,
  decryptMessage,
  decryptTitle,
  encryptBytes,
  encryptMessage,
  encryptTitle,
  ready,
  toUtf8,
  unwrapConversationKey,
  wrapConversationKey,
  WrongPlaceError,
} from './index.ts'
import { hkdfSha256, publicKeyOf } from './keyWrap.ts'
import { sodium } from './sodium.ts'

// Runs after the `describe` bodies and before the tests, so a body itself must not call the cipher
// library.
beforeAll(ready)

const hex = (text: string) => new Uint8Array(Buffer.from(text.replaceAll(/\s/g, ''), 'hex'))

describe('published vectors', () => {
  test('XChaCha20-Poly1305', () => {
    const plain = toUtf8(
      "Ladies and Gentlemen of the class of '99: If I could offer you only one tip for the future, sunscreen would be it.",
    )
    const key = hex('808182838485868788898a8b8c8d8e8f909192939495969798999a9b9c9d9e9f')
    const nonce = hex('404142434445464748494a4b4c4d4e4f5051525354555657')
    const aad = hex('50515253c0c1c2c3c4c5c6c7')
    const sealed = hex(`
      bd6d179d3e83d43b9576579493c0e939572a1700252bfaccbed2902c21396cbb731c7f1b0b4aa6440bf3a82f4eda7e39
      ae64c6708c54c216cb96b72e1213b4522f8c9ba40db5d945b11b69b982c1bb9e3f3fac2bc369488f76b2383565d3fff9
      21f9664c97637da9768812f615c68b13b52ec0875924c1c7987947deafd8780acf49`)
    // The 114 bytes of text become 130: the tag of 16 bytes stands behind the ciphertext.
    expect(seal(plain, key, nonce, aad)).toEqual(sealed)
    expect(open(sealed, key, nonce, aad)).toEqual(plain)
  })

  test('X25519', () => {
    const bob = hex('5dab087e624a8a4b79e17f8b83800ee66f3bb1292618b6fd1c2f8b27ff88e0eb')
    const alicePublic = hex('8520f0098930a754748b7ddcb43ef75a0dbf3a0d26381af4eba4a98eaa9b4e6a')
    expect(publicKeyOf(bob)).toEqual(hex('de9edb7d7b7dc1b4d35b61c2ece435373f8343c85b78674dadfc7e146f882b4f'))
    expect(sodium().crypto_scalarmult(bob, alicePublic)).toEqual(
      hex('4a5d9d5ba4ce2de1728e3bf480350f25e07e21c947d19e3376f09b3c1e161742'),
    )
  })

  test('HKDF-SHA256, and with a label as the platform computes it', async () => {
    const material = new Uint8Array(22).fill(0x0b)
    // Without a label the expanded block is the single counter byte 1.
    expect(hkdfSha256(material, new Uint8Array())).toEqual(
      hex('8da4e775a563c18f715f802a063c5a31b8a11f5c5ee1879ec3454e5f3c738d2d'),
    )
    const info = toUtf8('ruvo:key-wrap:chat')
    const key = await crypto.subtle.importKey('raw', material, 'HKDF', false, ['deriveBits'])
    const rule = { name: 'HKDF', hash: 'SHA-256', salt: new Uint8Array(), info }
    // `deriveBits` counts in bits: 256 are the 32 bytes that `hkdfSha256` returns.
    expect(hkdfSha256(material, info)).toEqual(new Uint8Array(await crypto.subtle.deriveBits(rule, key, 256)))
  })
})

/**
 * `getRandomValues` refuses more than 65536 bytes at once. Each subarray is a view, so filling it
 * fills `bytes`: 70,000 bytes take one call for 65536 and one for 4464.
 */
const randomOf = (length: number) => {
  const bytes = new Uint8Array(length)
  for (let at = 0; at < length; at += 65536) crypto.getRandomValues(bytes.subarray(at, at + 65536))
  return bytes
}

// The second sealer uses its workers only above 1 MiB, so of the lengths below just the largest
// reaches them; the others are ciphered in slices on this thread.
describe.each([
  ['in slices', createSealer()],
  ['by workers', createSealer({ startWorker: startNodeWorker, workers: 2 })],
])('a file sealed %s', (_, sealer) => {
  const key = randomOf(32)
  const nonce = randomOf(24)

  // Nothing but a tag, a single byte, both sides of the slice border, and a text of six pieces
  // whose last has 77 bytes.
  test.each([0, 1, 65535, 65536, 65537, 5 * 1024 ** 2 + 77])(
    'is byte for byte what one pass gives, at %i bytes',
    async (length) => {
      const plain = randomOf(length)
      // The tag pads the additional data to a multiple of 16: nothing is added for 0 and 16 bytes,
      // 5 bytes for 59.
      for (const aad of [new Uint8Array(), randomOf(16), randomOf(59)]) {
        const sealed = await sealer.encryptMediaBytes(plain, key, nonce, aad)
        expect(Buffer.compare(sealed, seal(plain, key, nonce, aad))).toBe(0)
        // Comes last, because it deciphers `sealed` in place.
        expect(Buffer.compare(await sealer.decryptMediaBytes(sealed, key, nonce, aad), plain)).toBe(0)
      }
    },
  )

  test('does not open when a single bit is changed anywhere', async () => {
    const aad = randomOf(20)
    const sealed = await sealer.encryptMediaBytes(randomOf(70_000), key, nonce, aad)
    // `with` returns a changed copy, so the original stays whole for the next case; `^ 1` turns
    // the lowest bit over.
    const flipped = (bytes: Uint8Array, at: number) => bytes.with(at, bytes[at] ^ 1)
    // With 70,000 bytes of text, index 69,999 is the last byte of ciphertext and 70,015 the last
    // of the tag. The later cases can share one `sealed` because a wrong tag is found before
    // anything is deciphered.
    for (const broken of [
      [flipped(sealed, 69_999), key, nonce, aad],
      [flipped(sealed, 70_015), key, nonce, aad],
      [sealed, flipped(key, 0), nonce, aad],
      [sealed, key, flipped(nonce, 23), aad],
      [sealed, key, nonce, flipped(aad, 19)],
    ] as const)
      await expect(sealer.decryptMediaBytes(...broken)).rejects.toThrow('invalid tag')
    // Too short to hold even the tag of 16 bytes, so it is refused before a tag is computed.
    await expect(sealer.decryptMediaBytes(randomOf(15), key, nonce, aad)).rejects.toThrow(
      'invalid ciphertext',
    )
  })
})

test('a file sealed again gives the very same bytes, and another file never the same nonce', async () => {
  const sealer = createSealer()
  const key = randomOf(32)
  const plain = randomOf(1024 ** 2 + 7)
  // Seals a copy with 16 bytes of room at its end, which leaves `content` as it was for the next
  // call.
  const seal = async (content: Uint8Array, place: string) => {
    const ciphertext = new Uint8Array(content.length + 16)
    ciphertext.set(content)
    return { ...(await sealer.encryptFileInPlace(ciphertext, key, place)), ciphertext }
  }
  const [first, again] = [await seal(plain, 'file'), await seal(plain, 'file')]
  expect(again.nonce).toBe(first.nonce)
  expect(Buffer.compare(again.ciphertext, first.ciphertext)).toBe(0)
  // One bit changed, one byte fewer, another place: each alters what the nonce is derived from.
  const others = [
    await seal(plain.with(0, plain[0] ^ 1), 'file'),
    await seal(plain.subarray(1), 'file'),
    await seal(plain, 'other'),
  ]
  expect(new Set([first, ...others].map(({ nonce }) => nonce)).size).toBe(4)
  // Opening overwrites `first.ciphertext`, so the comparison with `again` must be done by now.
  expect(Buffer.compare(await sealer.decryptBytesRawAsync(first, key, 'file'), plain)).toBe(0)
})

describe('a record opens in its own place only', () => {
  const key = createConversationKey()
  const place = { conversationId: 'chat', messageId: 'message' }
  const device = randomOf(32)
  // A function, since `publicKeyOf` needs the cipher library, which is not awaited until this body
  // has run. `createConversationKey` above takes random bytes from the platform and can run at
  // once.
  const wrapped = () =>
    wrapConversationKey(key, publicKeyOf(device), { recipientId: 'device', conversationId: 'chat' })

  test('and there it does', () => {
    // An empty text still gives an envelope: its ciphertext is the tag alone.
    expect(decryptMessage(encryptMessage('', key, place), key, place)).toBe('')
    expect(decryptMessage(encryptMessage('Привет 🐈', key, place), key, place)).toBe('Привет 🐈')
    expect(decryptTitle(encryptTitle('Кошки', key), key)).toBe('Кошки')
    expect(decryptBytes(encryptBytes(key, key, 'file'), key, 'file')).toEqual(key)
    expect(
      unwrapConversationKey(wrapped(), device, { recipientId: 'device', conversationId: 'chat' }),
    ).toEqual(key)
  })

  // The key is the right one in every case and only the place differs. Each opening checks the
  // place before it deciphers, so the error is `WrongPlaceError` and not that of a failed tag.
  test.each<[string, () => unknown]>([
    [
      'another message',
      () => decryptMessage(encryptMessage('x', key, place), key, { ...place, messageId: '2' }),
    ],
    [
      'another conversation',
      () => decryptMessage(encryptMessage('x', key, place), key, { ...place, conversationId: '2' }),
    ],
    ['a title as a message', () => decryptMessage(encryptTitle('x', key), key, place)],
    ['a message as a title', () => decryptTitle(encryptMessage('x', key, place), key)],
    ['another file', () => decryptBytes(encryptBytes(key, key, 'file'), key, 'other')],
    [
      "another device's key copy",
      () => unwrapConversationKey(wrapped(), device, { recipientId: 'other', conversationId: 'chat' }),
    ],
    [
      "another conversation's key copy",
      () => unwrapConversationKey(wrapped(), device, { recipientId: 'device', conversationId: 'other' }),
    ],
  ])('%s', (_, opening) => {
    expect(opening).toThrow(WrongPlaceError)
  })

  test('a relabelled record fails its seal', () => {
    const other = encryptMessage('x', key, { ...place, messageId: '2' })
    // The additional data now names the expected place, but the tag was computed over that of
    // message '2', so the opening fails in the cipher.
    const passedOff = { ...other, aad: encryptMessage('x', key, place).aad }
    expect(() => decryptMessage(passedOff, key, place)).toThrow()
  })
})
