/*
 * Plays the account verbs on simulated computers against one service that all tests share. Each
 * test begins with `register`, which makes an account under a random login, so tests don't meet in
 * each other's data. They then restart computers, cut their network or sign in on a second one,
 * and look at the store, the disk or the requests that went out. Computers have to be in `running`
 * to be killed after a test: `start` puts them there, while one that comes from `restart` is
 * pushed by hand.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../dev/service/index.ts'
import { i18n, loadLanguage } from '../i18n/index.ts'
import { createConversationKey } from '../messaging/crypto/index.ts'
import { storageKeys } from '../page/storage/keys.ts'
import { startComputer, type Computer } from './testing/computer.ts'

const PASSWORD = 'Пароль из десяти'

let service: Service
let running: Computer[] = []
const start = () => {
  const computer = startComputer(service)
  running.push(computer)
  return computer
}

beforeAll(async () => {
  ;[service] = await Promise.all([startService(), loadLanguage('ru')])
})
afterAll(() => service.close())
afterEach(() => {
  for (const computer of running) computer.kill()
  running = []
})

/**
 * For what happens without a promise to await: repeats the check until it stops throwing, for ten
 * seconds at most.
 */
const soon = (check: () => unknown) => vi.waitFor(check, { timeout: 10_000 })

async function register() {
  const computer = start()
  // Nine characters, such as `p3fa85f64`: the first eight of a UUID are hex digits, and the `p`
  // makes sure that the login starts with a letter.
  const login = `p${crypto.randomUUID().slice(0, 8)}`
  await computer.accounts.createPasswordAccount(login, PASSWORD)
  await computer.accounts.updateProfileName('Анна', 'Ветрова')
  return { computer, login }
}

test('a start without a network, with a session that has run out, signs nobody out', async () => {
  const { computer } = await register()
  const user = computer.user()
  await computer.letSessionExpire()

  // Only these three are faked, and only now: the registration above needed real time for its
  // requests.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  const offline = computer.restart({ isOnline: false })
  running.push(offline)
  await vi.advanceTimersByTimeAsync(100)
  // The same user as before the restart, and no longer loading, although nothing could be asked of
  // the service: it can only come from what the computer remembers.
  expect(offline.accounts.store.getState()).toEqual({ user, loading: false })
  // The client gives up after 25 seconds, and then speaks of no session.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(offline.user()).toEqual(user)
  // From here on real requests have to come back, so the clock must be real again.
  vi.useRealTimers()

  offline.setOnline(true)
  await soon(async () => {
    // One row back means that requests work again. Until then the length check throws and `soon`
    // asks once more.
    const { data } = await offline.backend.from('profiles').select('id').eq('id', user!.id)
    expect(data).toHaveLength(1)
  })
  expect(offline.user()).toEqual(user)
})

test('while the system hides the secrets people see the door, and themselves once it gives them', async () => {
  const { computer } = await register()
  const user = computer.user()
  const { secure } = computer.disk
  const { get } = secure
  // Only keys that begin with `ruvo.` fail, the rest is read as usual. The restarted computer
  // works on the same disk, so it meets this getter from its first read.
  secure.get = async (key) => {
    if (key.startsWith('ruvo.')) throw new Error('System secure storage is unavailable')
    return get(key)
  }
  const again = computer.restart()
  running.push(again)
  await soon(() => expect(again.accounts.store.getState()).toEqual({ user: null, loading: false }))
  secure.get = get
  // No restart and no sign-in follows: coming online is all that is given to make it look again.
  again.setOnline(true)
  await soon(() => expect(again.user()).toEqual(user))
})

test('a password never leaves the computer', async () => {
  const { computer, login } = await register()
  const other = start()
  await other.accounts.signInWithPassword(login, PASSWORD)
  await other.accounts.protectProfile('новый пароль')
  const sent = [computer, other].flatMap(({ network }) => network.seen.map(({ body }) => String(body)))
  // The exact count keeps the next check honest: were no password field sent at all, an empty list
  // would pass it for nothing.
  expect(sent.filter((body) => body.includes('"password"'))).toHaveLength(5)
  // Case is ignored, so this finds both `Пароль из десяти` and `новый пароль`.
  expect(sent.filter((body) => /пароль/i.test(body))).toEqual([])
})

test('a profile that is gone signs out', async () => {
  const { computer, login } = await register()
  const other = start()
  await other.accounts.signInWithPassword(login, PASSWORD)
  await computer.accounts.deleteEverythingFromDevice()
  const again = other.restart()
  running.push(again)
  await soon(() => expect(again.accounts.store.getState()).toMatchObject({ user: null, loading: false }))
  // Once more, now offline: had the last start left the user remembered, this one would show them,
  // as the first test does.
  const third = again.restart({ isOnline: false })
  running.push(third)
  await soon(() => expect(third.accounts.store.getState()).toMatchObject({ user: null, loading: false }))
})

test.each(['answer', 'answer, then the line'])(
  'an account that was deleted leaves nothing secret here, also when this gets lost: %s',
  async (lost) => {
    const { computer } = await register()
    const { id } = computer.user()!
    const { secure, keyValue } = computer.disk
    await keyValue.set(storageKeys.aiWorkspace(id), '{}')
    // Whatever has the user's id in its key, in both stores. The workspace entry above is planted
    // so that the plain store has one too.
    const secrets = () =>
      [...secure.values.keys(), ...keyValue.values.keys()].filter((key) => key.includes(id))
    // More than the planted entry alone, otherwise there would be little to wipe and the end would
    // prove nothing.
    await soon(() => expect(secrets().length).toBeGreaterThan(1))
    let isCut = false
    // In the first case only the answer to the deletion is lost and `isCut` stays false, so later
    // requests pass. In the second it turns true with that same request, and everything after it
    // is dropped.
    computer.network.decide((url) => {
      if (isCut) return 'drop'
      if (!url.includes('delete-profile-account')) return 'pass'
      isCut = lost !== 'answer'
      return 'loseAnswer'
    })
    const deleting = computer.accounts.deleteEverythingFromDevice()
    // With the line still there the verb finds out how it went and succeeds. Without it the verb
    // has to reject, as it can't know.
    if (lost === 'answer') await deleting
    else await expect(deleting).rejects.toThrow()
    computer.network.decide(() => 'pass')
    computer.setOnline(true)
    // Nobody calls the deletion again: the computer finishes by itself what it had begun.
    await soon(() => expect([computer.user(), secrets()]).toEqual([null, []]))
  },
)

test('whoever signs out and wants all deleted meanwhile is told that the account is still there', async () => {
  const { computer, login } = await register()
  // Not awaited on purpose, so that the deletion comes while the sign-out is under way.
  const leaving = computer.accounts.signOut()
  await expect(computer.accounts.deleteEverythingFromDevice()).rejects.toThrow()
  await leaving
  await computer.accounts.signInWithPassword(login, PASSWORD)
  // Two at once, as after a double click: both must resolve, and the account must then be gone.
  await Promise.all([
    computer.accounts.deleteEverythingFromDevice(),
    computer.accounts.deleteEverythingFromDevice(),
  ])
  await expect(computer.accounts.signInWithPassword(login, PASSWORD)).rejects.toThrow()
})

// An empty identifier stands for the login just registered. The third row therefore has the right
// login and password and can fail only because the computer is offline. The first phone number is
// well formed but belongs to nobody, the second isn't a number at all.
test.each([
  ['никто', PASSWORD, 'profileRecovery.loginFailed'],
  ['', 'wrong password', 'profileRecovery.loginFailed'],
  ['', PASSWORD, 'phoneAuth.errors.unavailable'],
  ['+7 (912) 345-67-89', PASSWORD, 'profileRecovery.loginFailed'],
  ['+0 912 345 67 89', PASSWORD, 'phoneAuth.errors.invalid_phone'],
  ['ab', PASSWORD, 'welcome.errorInvalidHandle'],
] as const)('signing in as "%s" with "%s": %s', async (identifier, password, key) => {
  const { login } = await register()
  const computer = start()
  computer.setOnline(key !== 'phoneAuth.errors.unavailable')
  const attempt = computer.accounts.signInWithPassword(identifier || login, password)
  // Compares the translated text, which is why `beforeAll` loads the language first.
  await expect(attempt).rejects.toThrow(i18n.t(key))
  expect(computer.user()).toBeNull()
})

test('a sign-in that breaks off leaves the computer as it was', async () => {
  const { login } = await register()
  const { computer } = await register()
  await computer.accounts.signOut()
  // A copy, since the map itself goes on changing during the attempt.
  const before = new Map(computer.disk.secure.values)
  // Everything but the key backup passes, so the sign-in gets some way before it fails and has
  // something to undo.
  computer.network.decide((url) => (url.includes('profile_key_backups') ? 'drop' : 'pass'))
  await expect(computer.accounts.signInWithPassword(login, PASSWORD)).rejects.toThrow()
  expect(computer.disk.secure.values).toEqual(before)
})

test('an ordinary sign-out keeps the keys, although it looks like one from afar', async () => {
  const { computer, login } = await register()
  const { accounts, foundation } = computer
  const { data: chat } = await computer.backend.rpc('create_group', {
    member_ids: [],
    encrypted_title: 'x',
    encrypted_title_nonce: 'x',
    encrypted_title_aad: 'x',
  })
  await foundation.keys.storeConversationKey(chat as string, createConversationKey(), computer.user()!.id)
  // Stored without a user id, so nobody is noted as its owner. The last check wants this key gone
  // as well.
  await foundation.keys.storeConversationKey(
    'a kill came before its owner was noted',
    createConversationKey(),
  )
  const leaving = accounts.signOut()
  // Both at once: the sign-out asked for here must win, so the keys stay. Further down the same
  // verb runs alone, and then they have to go.
  await Promise.all([leaving, accounts.discardRemoteSignedOutSession()])
  expect(computer.user()).toBeNull()
  expect([...(await foundation.keys.listStoredConversationKeyIds())]).toContain(chat)

  await accounts.signInWithPassword(login, PASSWORD)
  await accounts.discardRemoteSignedOutSession()
  expect(computer.user()).toBeNull()
  expect([...(await foundation.keys.listStoredConversationKeyIds())]).toEqual([])
})

test('a computer that was signed out from afar while it was off can come back', async () => {
  const { computer, login } = await register()
  const { id } = (await computer.foundation.device.ensureDeviceRegistered(computer.user()!.id))!
  await computer.backend.from('devices').update({ signed_out_at: new Date().toISOString() }).eq('id', id)
  // Ends only the session on this computer. Together with the row above this is what a computer
  // finds that was removed while it was off.
  await computer.backend.auth.signOut({ scope: 'local' })
  await soon(() => expect(computer.user()).toBeNull())
  await computer.accounts.signInWithPassword(login, PASSWORD)
  // This is the check itself: it would reject if the device still counted as signed out.
  await computer.foundation.device.touchDevicePresence(computer.user()!.id)
})
