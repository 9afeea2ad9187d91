/*
 * Tests the secret store through `get`, `set` and `remove`, on a real file and with a fake
 * encryption that only turns text into hex. A second `openStore()` on the same file plays the next
 * start of the program: what it finds must have come from disk. `available` and `isKeyLost` are
 * shared by the tests and read at each call, so they can be switched under an open store and must
 * be switched back.
 */
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  readdirSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { createSecureStore } from './secureStore.ts'

let directory: string
let file: string
beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), 'talvek-secrets-'))
  file = join(directory, 'secure-store.json')
})
afterEach(() => rmSync(directory, { recursive: true }))

/**
 * Enough to tell stored text from plain text: `new` becomes `6e6577`, so finding `new` in the file
 * would mean that it was written unencrypted.
 */
const hexOf = (text: string) => Buffer.from(text).toString('hex')
let available = true
let isKeyLost = false
const openStore = () =>
  createSecureStore({
    file,
    encryption: {
      isEncryptionAvailable: () => available,
      encryptString: (text) => Buffer.from(hexOf(text)),
      decryptString(bytes) {
        if (isKeyLost) throw new Error('Error while decrypting the ciphertext')
        return Buffer.from(bytes.toString(), 'hex').toString()
      },
    },
  })

test('every answered change is found again by the next start, under any name', async () => {
  const store = openStore()
  // Removing what isn't there must not create a file.
  await store.remove('ruvo.identity')
  expect(existsSync(file)).toBe(false)
  // `__proto__` would get lost in a plain object used carelessly, and 256 characters is the
  // longest key accepted; 257 are refused further down.
  const keys = ['ruvo.identity', '__proto__', 'k'.repeat(256)]
  await Promise.all(keys.map((key) => store.set(key, `тайна ${key}`)))
  // Neither write is awaited before the next call, so the read must already see the later value,
  // and the file must end with it too.
  const overtaken = store.set('ruvo.identity', 'old')
  const last = store.set('ruvo.identity', 'new')
  expect(await store.get('ruvo.identity')).toBe('new')
  await Promise.all([overtaken, last, store.remove('k'.repeat(256))])

  const next = openStore()
  expect(await Promise.all(keys.map((key) => next.get(key)))).toEqual(['new', 'тайна __proto__', null])
  expect(statSync(file).mode & 0o777).toBe(0o600)
  expect(readFileSync(file, 'utf8')).not.toContain('new')

  // This store hasn't read the file yet when both calls arrive; they must still take effect in the
  // order in which they were made.
  const hasty = openStore()
  await Promise.all([hasty.remove('ruvo.identity'), hasty.set('ruvo.identity', 'made anew')])
  expect(await openStore().get('ruvo.identity')).toBe('made anew')
})

test('a file that cannot be read fails the call and costs no key', async () => {
  await openStore().set('identity', 'precious')
  const store = openStore()
  rmSync(file)
  mkdirSync(file) // reading it fails, whoever runs this test
  await expect(store.get('identity')).rejects.toThrow()
  // Writing has to fail as well: a store that took the unreadable file for an empty one would
  // overwrite `identity`.
  await expect(store.set('other', 'x')).rejects.toThrow()
  rmSync(file, { recursive: true })
  // Puts the secret back in the store's own format, the encrypted bytes in base64. The same store
  // must then read it, so the earlier failure may not be remembered.
  writeFileSync(file, JSON.stringify({ identity: btoa(hexOf('precious')) }))
  await store.set('other', 'x')
  expect(await openStore().get('identity')).toBe('precious')
})

test('a malformed file is moved aside before anything is written in its place', async () => {
  writeFileSync(file, '{"identity": "half of a')
  const store = openStore()
  expect(await store.get('identity')).toBeNull()
  await store.set('identity', 'fresh')
  // Exactly one file is expected aside, with the broken text unchanged.
  const aside = readdirSync(directory).filter((name) => name.includes('damaged'))
  expect(aside.map((name) => readFileSync(join(directory, name), 'utf8'))).toEqual([
    '{"identity": "half of a',
  ])
})

test('secrets whose key the system has lost can be made anew, and stay for whoever finds it', async () => {
  await openStore().set('identity', 'precious')
  isKeyLost = true
  const store = openStore()
  expect(await store.get('identity')).toBeNull()
  // Switched back so that the last store can decrypt `fresh`. The old ciphertext is expected in
  // the file aside, not in the store.
  isKeyLost = false
  await store.set('identity', 'fresh')
  expect(await openStore().get('identity')).toBe('fresh')
  expect(readFileSync(`${file}.unreadable`, 'utf8')).toContain(btoa(hexOf('precious')))
})

test('a failed write is reported and forgotten', async () => {
  const store = openStore()
  await store.set('a', 'kept')
  mkdirSync(`${file}.tmp`) // in the way of the next write
  await expect(store.set('a', 'lost')).rejects.toThrow()
  // The refused value must not linger in memory, nor reach the disk with the next write, which the
  // last line checks.
  expect(await store.get('a')).toBe('kept')
  rmSync(`${file}.tmp`, { recursive: true })
  await store.set('b', 'later')
  expect(await openStore().get('a')).toBe('kept')
})

test('what is no key or no text is refused, and so is everything while the system cannot encrypt', async () => {
  const store = openStore()
  for (const key of ['', 'k'.repeat(257), 7, undefined])
    await expect(store.set(key, 'x')).rejects.toThrow('Invalid secure storage key')
  await expect(store.set('k', 7)).rejects.toThrow('Invalid secure storage value')
  await store.set('k', 'x')
  available = false
  await expect(store.get('k')).rejects.toThrow('System secure storage is unavailable')
  await expect(store.set('k', 'y')).rejects.toThrow('System secure storage is unavailable')
  // Removing needs no encryption, so it works while reading and writing are refused; the `null`
  // below shows that it took effect.
  await store.remove('k')
  available = true
  expect(await store.get('k')).toBeNull()
})
