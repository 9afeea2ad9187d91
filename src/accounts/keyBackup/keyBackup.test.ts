/*
 * Checks the key backup from outside: several simulated computers share one service, and what
 * counts is which chats a fresh computer can read after signing in with the password. Each test
 * begins with a new account on `laptop`; `login` is shared state, so the reading helpers sign in
 * as whoever it names at that moment. Backups are written in the background, so the tests poll for
 * the result or wait for a request instead of awaiting a write. Networks are cut, answers lost and
 * computers killed between those steps to see that the backup catches up.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../../dev/service/index.ts'
import { loadLanguage } from '../../i18n/index.ts'
import { createConversationKey, toBase64 } from '../../messaging/crypto/index.ts'
import { startComputer, type Computer } from '../testing/computer.ts'
import { isSupported, sealKeys } from './sealedKeys.ts'

const PASSWORD = 'Пароль из десяти'
const NEW_PASSWORD = 'другой пароль'

let service: Service
let running: Computer[] = []
let login: string
let laptop: Computer

/**
 * Every computer goes into `running`, since the cleanup kills only what it finds there; restarted
 * ones are pushed by hand.
 */
const start = () => {
  const computer = startComputer(service)
  running.push(computer)
  return computer
}

beforeAll(async () => {
  ;[service] = await Promise.all([startService(), loadLanguage('ru')])
})
afterAll(() => service.close())

// Vitest runs the returned function after the test, so computers end even when an expectation
// failed halfway.
beforeEach(async () => {
  login = newLogin()
  laptop = start()
  await laptop.accounts.createPasswordAccount(login, PASSWORD)
  return () => {
    for (const computer of running) computer.kill()
    running = []
  }
})

/**
 * The service lives on through all tests, so each account needs a login that no earlier one took.
 */
const newLogin = () => `p${crypto.randomUUID().slice(0, 8)}`

/** A new group with its key, as messaging makes one. */
async function beginChat(
  { backend, foundation, user }: Computer,
  members: readonly string[] = [],
): Promise<string> {
  const sealed = { encrypted_title: 'x', encrypted_title_nonce: 'x', encrypted_title_aad: 'x' }
  const { data, error } = await backend.rpc('create_group', { member_ids: members, ...sealed })
  if (error) throw error
  await foundation.keys.storeConversationKey(data as string, createConversationKey(), user()!.id)
  return data as string
}

/** The conversations that somebody can read who knows nothing but the password. */
async function readable(password = PASSWORD): Promise<string[]> {
  // It starts without the others' disk, so the keys it lists can only have come with the sign-in.
  // When that fails the error goes to the caller, and the cleanup ends the computer.
  const stranger = start()
  await stranger.accounts.signInWithPassword(login, password)
  const ids = await stranger.foundation.keys.listStoredConversationKeyIds()
  stranger.kill()
  return [...ids].toSorted()
}

/**
 * A rejected sign-in is tried again like a wrong list, each time on another new computer. The
 * lists must be equal: a chat too many fails as well.
 */
const becomesReadable = (ids: string[], password = PASSWORD) =>
  vi.waitFor(async () => expect(await readable(password)).toEqual(ids.toSorted()), {
    timeout: 10_000,
    interval: 300,
  })

/** Waits until this computer asks the service for something once more, and has its answer. */
async function asksFor({ network }: Computer, name: string) {
  // Only requests after this point count, otherwise one made earlier would end the wait at once.
  const before = network.seen.length
  const asked = () => network.seen.slice(before).some(({ url }) => url.includes(name))
  await vi.waitFor(() => expect(asked()).toBe(true), { timeout: 10_000 })
  await network.settled()
}

async function secondComputer() {
  const desktop = start()
  await desktop.accounts.signInWithPassword(login, PASSWORD)
  return desktop
}

// A write that `replaceBackup` turns down reads the row again and merges anew, up to five times,
// so neither computer's chats may push out the other's.
test('every computer adds its chats, also at the same moment', async () => {
  const desktop = await secondComputer()
  const chats = await Promise.all([laptop, desktop, laptop, desktop].map((computer) => beginChat(computer)))
  await becomesReadable(chats)
})

test.each([
  ['the network is back', () => laptop.setOnline(true)],
  ['the next start', () => running.push(laptop.restart())],
])('a backup missed without a network is made up for when %s', async (_, comeBack) => {
  const before = await beginChat(laptop)
  await becomesReadable([before])
  const missed = await beginChat(laptop)
  laptop.setOnline(false)
  // Without this wait the network could be back before the first try, and nothing would have been
  // missed.
  await asksFor(laptop, 'profile_key_backups') // in vain
  comeBack()
  await becomesReadable([before, missed])
})

// The desktop's kept key no longer opens the row, so its write must forget the key and leave the
// backup alone.
test('a computer that knows only the old password takes nothing from the new one', async () => {
  const desktop = await secondComputer()
  const chat = await beginChat(laptop)
  await laptop.accounts.protectProfile(NEW_PASSWORD)
  await expect(beginChat(desktop)).rejects.toThrow('Сессия закончилась') // but its wish to write lives on
  await asksFor(desktop, 'profile_key_backups')
  expect(await readable(NEW_PASSWORD)).toContain(chat)
})

test('a computer that replaces a backup it never could open takes along what others hand over', async () => {
  const desktop = await secondComputer()
  const { id: annaId } = laptop.user()!
  const friend = start()
  await friend.accounts.createPasswordAccount(newLogin(), PASSWORD)
  await friend.foundation.device.ensureDeviceRegistered(friend.user()!.id)
  const chat = await beginChat(friend, [annaId])
  // Let in by a computer that had no key of the backup to give.
  await desktop.disk.secure.remove(`ruvo.profile.backup-key.v1.${annaId}`)

  // Not awaited yet: with no key that opens the old backup, the write waits up to ten seconds for
  // missing chat keys, and the friend hands them over only below.
  const changed = desktop.accounts.protectProfile(NEW_PASSWORD)
  await asksFor(desktop, 'request_conversation_key_copy')
  await friend.foundation.keys.repairAvailableConversationKeyCopies(friend.user()!.id)
  await changed
  expect(await readable(NEW_PASSWORD)).toEqual([chat])
})

const backOnline = () => laptop.setOnline(true)
// Each row gives a name, the requests that get lost, and the way the laptop comes back.
test.each([
  ['the write of the backup', /profile_key_backups/, backOnline],
  [
    'the write of the backup, and the application ended',
    /profile_key_backups/,
    () => running.push(laptop.restart()),
  ],
  ['the sign-in', /profile-password-login/, backOnline],
  ['the answer and the sign-in', /profile-password-login|protect-profile/, backOnline],
  [
    'both, and the application ended',
    /profile-password-login|protect-profile/,
    () => running.push(laptop.restart()),
  ],
])('a new password opens the backup, although this got lost at first: %s', async (_, lost, comeBack) => {
  const chat = await beginChat(laptop)
  await becomesReadable([chat])
  laptop.network.decide((url, init) => {
    // Reading the backup still works, only changes get lost. The service must have taken the new
    // password, or the end of the test couldn't hold; so `protect-profile` loses no more than its
    // answer.
    if (!lost.test(url) || init?.method === 'GET') return 'pass'
    return url.endsWith('protect-profile') ? 'loseAnswer' : 'drop'
  })
  // Whether the change reports a failure depends on what got lost, so either outcome will do here.
  await laptop.accounts.protectProfile(NEW_PASSWORD).catch(() => {})
  // Only the laptop's network is disturbed. The stranger fails because the backup still lies under
  // the old password.
  await expect(readable(NEW_PASSWORD)).rejects.toThrow()
  laptop.network.decide(() => 'pass')
  comeBack()
  // The next write tries the remembered secret at the service. If it is taken, its key becomes the
  // next one, the old kept key opens the row, and the new one seals it.
  await becomesReadable([chat], NEW_PASSWORD)
})

test('a new password whose answer was lost still opens the backup on this computer, and then on all', async () => {
  const chat = await beginChat(laptop)
  await becomesReadable([chat])
  let isDead = false
  laptop.network.decide((url) => {
    if (!url.endsWith('protect-profile')) return 'pass'
    isDead = true
    laptop.kill()
    // The request still goes out although its sender is dead, so the service changes the password
    // and nobody here learns of it.
    return 'pass'
  })
  void laptop.accounts.protectProfile(NEW_PASSWORD)
  await vi.waitFor(() => expect(isDead).toBe(true), { timeout: 10_000 })
  await laptop.network.settled()
  await laptop.letSessionExpire()
  const again = laptop.restart()
  running.push(again)
  await vi.waitFor(() => expect(again.user()).toBeNull())
  // The new password doesn't fit the backup, but this disk still keeps the old key, which opens it
  // and marks it as behind.
  await again.accounts.signInWithPassword(login, NEW_PASSWORD)
  await becomesReadable([chat], NEW_PASSWORD)
})

test("keys of others who use this computer don't get into the backup", async () => {
  const chat = await beginChat(laptop)
  const pair = await laptop.foundation.identity.getOrCreateDeviceIdentity()
  await laptop.accounts.signOut()
  const first = login
  // From here on `readable` signs in as the second person.
  login = newLogin()
  await laptop.accounts.createPasswordAccount(login, PASSWORD)
  expect(await laptop.foundation.identity.getOrCreateDeviceIdentity()).not.toEqual(pair)
  const own = await beginChat(laptop)
  await becomesReadable([own])
  // Nor does their end take the others' keys along.
  await laptop.accounts.deleteEverythingFromDevice()
  // The first person still owns this chat, so its key outlasts the second one's removal.
  expect([...(await laptop.foundation.keys.listStoredConversationKeyIds())]).toEqual([chat])
  login = first
  await becomesReadable([chat])
})

test('a backup that the service made with what it knows of the password is refused', async () => {
  const known = toBase64(createConversationKey())
  const keys = { identity: { privateKey: known, publicKey: known }, conversations: new Map() }
  // Both rows differ in the salt alone: 'sixteen letters.' has the 16 bytes that are required,
  // 'ruvo:sign-in' only 12. The 600,000 iterations are above the least allowed, 100,000.
  const sealed = (salt: string) =>
    sealKeys('somebody', keys, { key: known, salt, iterations: 600_000 }, new Date().toISOString())
  expect(isSupported(await sealed(btoa('sixteen letters.')))).toBe(true)
  expect(isSupported(await sealed(btoa('ruvo:sign-in')))).toBe(false)
})
