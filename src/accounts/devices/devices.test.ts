/*
 * Links simulated computers to one profile through a real exchange of codes, on a service shared
 * by all tests. `register` makes the owner, `beginChat` gives them a conversation whose key can be
 * looked for later, and `claim` goes as far as the owner's decision. From there the tests approve,
 * cancel, cut the line or change the password, and check who is signed in, which devices are
 * listed and which keys arrived.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'

import { startService, type Service } from '../../../dev/service/index.ts'
import { loadLanguage } from '../../i18n/index.ts'
import { createConversationKey, toBase64 } from '../../messaging/crypto/index.ts'
import { startComputer, type Computer } from '../testing/computer.ts'
import { formatDeviceLinkCode } from './index.ts'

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

const soon = (check: () => unknown) => vi.waitFor(check, { timeout: 10_000 })

async function register() {
  const computer = start()
  const login = `p${crypto.randomUUID().slice(0, 8)}`
  await computer.accounts.createPasswordAccount(login, PASSWORD)
  await computer.accounts.updateProfileName('Анна', 'Ветрова')
  // Without waiting for the application to do it, so that the owner's own computer is sure to be
  // in the list of devices.
  await computer.foundation.device.ensureDeviceRegistered(computer.user()!.id)
  return { computer, login, userId: computer.user()!.id }
}

async function beginChat({ backend, foundation, user }: Computer) {
  // The service gets placeholders for the title, as only the key matters here.
  const sealed = { encrypted_title: 'x', encrypted_title_nonce: 'x', encrypted_title_aad: 'x' }
  const { data: id } = await backend.rpc('create_group', { member_ids: [], ...sealed }).throwOnError()
  const key = createConversationKey()
  await foundation.keys.storeConversationKey(id as string, key, user()!.id)
  // As text, so that two keys can be compared with `toBe`.
  return { id: id as string, key: toBase64(key) }
}

/** The way up to the moment at which the owner is asked. */
async function claim(owner: Computer, next: Computer) {
  const { requestId, code } = await owner.accounts.links!.createDeviceLinkOffer()
  // Typed as untidily as people do: `AB12CD34EF56` becomes `ab12 - cd34 - ef56`, and the claim has
  // to read the same twelve digits out of it.
  const typed = formatDeviceLinkCode(code!).toLowerCase().replaceAll(' ', ' - ')
  const mine = await next.accounts.links!.claimDeviceLink(typed)
  // Fetched again after the claim, because the offer from the start can't yet name the device that
  // took it.
  return { mine, offer: await owner.accounts.links!.getOwnedDeviceLink(requestId) }
}

test('a code brings every chat to a second computer, and its new ones into the backup', async () => {
  const { computer: owner, login, userId } = await register()
  const before = await beginChat(owner)
  const next = start()
  // Somebody else was here before: their key pair must not be published for another profile.
  const { publicKey: stranger } = await next.foundation.identity.getOrCreateDeviceIdentity()

  const { mine, offer } = await claim(owner, next)
  expect(offer).toMatchObject({ state: 'claimed', deviceName: 'Компьютер' })
  // The claim has to make a new pair and not go on with the one that was already on this computer.
  expect(offer.devicePublicKey).not.toBe(toBase64(stranger))
  expect(await owner.accounts.links!.approveDeviceLinkOffer(userId, offer)).toEqual({
    transferred: 1,
    total: 1,
  })
  // The earlier `offer` still says `claimed`, and finishing refuses anything that isn't
  // `approved`.
  const approved = await next.accounts.links!.getClaimedDeviceLink(mine)
  await next.accounts.links!.finishDeviceLink(mine, approved)

  expect(next.user()).toMatchObject({ id: userId, displayName: 'Анна Ветрова', isLinkedProfile: true })
  const key = await next.foundation.keys.resolveConversationKey(before.id, userId)
  expect(toBase64(key!)).toBe(before.key)

  const after = await beginChat(next)
  // The backup is written a little later, so this may take several attempts. Each starts a fresh
  // computer, which can know the chats only through its own sign-in.
  await soon(async () => {
    const third = start()
    await third.accounts.signInWithPassword(login, PASSWORD)
    // Sorted on both sides, as the order in which the ids are listed doesn't matter.
    expect([...(await third.foundation.keys.listStoredConversationKeyIds())].toSorted()).toEqual(
      [before.id, after.id].toSorted(),
    )
  })

  const listed = await owner.accounts.devices!.getLinkedProfileDevices(userId)
  const other = listed.find(({ id }) => id === mine.deviceId)!
  expect(other).toMatchObject({ name: 'Компьютер', isCurrent: false, isDesktop: true })
  await owner.accounts.devices!.remotelySignOutLinkedDevice(userId, other.id)
  // Either text will do: the removed computer may be told about the device or about its session.
  await expect(next.foundation.device.touchDevicePresence(userId)).rejects.toThrow(/отключено|Сессия/)
  // The computer in use is listed as well, but it can't be removed this way.
  const current = listed.find(({ isCurrent }) => isCurrent)!
  await expect(owner.accounts.devices!.remotelySignOutLinkedDevice(userId, current.id)).rejects.toThrow(
    'Нельзя отключить текущее устройство с этого экрана',
  )
})

test('a new code leaves alone whoever is just being let in', async () => {
  const { computer: owner, userId } = await register()
  const links = owner.accounts.links!
  const next = start()
  const { mine, offer } = await claim(owner, next)
  // The order counts: the approval is called first and is already noted when the new code is asked
  // for, which then waits for it.
  await Promise.all([links.approveDeviceLinkOffer(userId, offer), links.createDeviceLinkOffer()])
  // Another one after the approval is through: this must not take it back either.
  await links.createDeviceLinkOffer()
  await next.accounts.links!.finishDeviceLink(mine, await next.accounts.links!.getClaimedDeviceLink(mine))
  expect(next.user()).toMatchObject({ id: userId })
})

test('a request that was taken back lets nobody in, however far it had come', async () => {
  const { computer: owner, userId } = await register()
  const next = start()
  const { mine, offer } = await claim(owner, next)
  await owner.accounts.links!.approveDeviceLinkOffer(userId, offer)
  // Fetched before the cancellation, so the new computer holds a complete payload that it can
  // open. It must be kept out all the same.
  const approved = await next.accounts.links!.getClaimedDeviceLink(mine)
  await owner.accounts.links!.cancelDeviceLinkOffer(offer.requestId)
  await expect(next.accounts.links!.finishDeviceLink(mine, approved)).rejects.toThrow()
  expect(next.user()).toBeNull()
  // The sealed payload is gone from the service too, so asking again brings nothing to open.
  expect(await next.accounts.links!.getClaimedDeviceLink(mine)).toMatchObject({
    state: 'cancelled',
    payloadCiphertext: null,
  })
})

test('an approval that breaks off leaves no computer that later keys would be sealed for', async () => {
  const { computer: owner, userId } = await register()
  const { mine, offer } = await claim(owner, start())
  // Cuts only the last request of an approval, when the keys have already been copied for the new
  // device. The cancellation has another name and gets through.
  owner.network.decide((url) => (url.includes('approve_device_link') ? 'drop' : 'pass'))
  await expect(owner.accounts.links!.approveDeviceLinkOffer(userId, offer)).rejects.toThrow()
  const ids = (await owner.accounts.devices!.getLinkedProfileDevices(userId)).map(({ id }) => id)
  expect(ids).not.toContain(mine.deviceId)
})

test('a computer that a new password signed out is not listed, and comes back with all its keys', async () => {
  const { computer: owner, login, userId } = await register()
  const chat = await beginChat(owner)
  const other = start()
  await other.accounts.signInWithPassword(login, PASSWORD)
  // Asked from the second computer, which stays signed in throughout.
  const listed = async () => (await other.accounts.devices!.getLinkedProfileDevices(userId)).length
  expect(await listed()).toBe(2)
  // Changes the password, which signs the owner's computer out: two devices become one, and two
  // again after the owner signs in below.
  await other.accounts.protectProfile('другой пароль')
  expect(await listed()).toBe(1)
  await owner.accounts.signInWithPassword(login, 'другой пароль')
  expect(await listed()).toBe(2)
  // Exactly the one chat from the beginning: nothing was lost on the way and nothing added.
  expect([...(await owner.foundation.keys.listStoredConversationKeyIds())]).toEqual([chat.id])
})

test('a lost computer still learns that it was removed, although the password is new', async () => {
  const { computer: lost, login, userId } = await register()
  const other = start()
  await other.accounts.signInWithPassword(login, PASSWORD)
  // Read while the computer is still signed in, as the other one needs it to say which device to
  // remove.
  const id = await lost.foundation.device.getOrCreateDeviceId(userId)
  await other.accounts.devices!.remotelySignOutLinkedDevice(userId, id)
  await other.accounts.protectProfile('другой пароль')
  // Now it has three things against it: it was removed, the password is new and its session has
  // run out.
  await lost.letSessionExpire()
  const found = lost.restart()
  running.push(found)
  // Only this text counts, unlike in the first test: its user should learn that the device was
  // removed, not merely that a session is over.
  await expect(found.foundation.device.touchDevicePresence(userId)).rejects.toThrow(
    'Это устройство отключено',
  )
})
