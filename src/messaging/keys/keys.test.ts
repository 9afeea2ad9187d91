/*
 * Runs the keys and devices of several computers against one real service that the whole file
 * shares. Each test brings its own people, whose computers register before they are used, and
 * starts chats by a bare request, so that the test itself decides who makes a key and who gets a
 * copy. Checked are delivery and repair, rival keys, unusable devices, sign-out from elsewhere,
 * and the index that a wipe depends on.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { startService, type Service } from '../../../dev/service/index.ts'
import { createConversationKey, toBase64 } from '../crypto/index.ts'
import {
  createDeviceIdentity,
  createThisDevice,
  RemoteDeviceSignedOutError,
  type ThisDevice,
} from '../device/index.ts'
import { createPerson, type Person } from '../testing/index.ts'
import { createConversationKeys } from './index.ts'

let service: Service
let directory: string
const people: Person[] = []
beforeAll(async () => {
  service = await startService()
  directory = mkdtempSync(join(tmpdir(), 'talvek-keys-'))
})
afterAll(async () => {
  // People go first, while their service still answers, and the folder goes last, when nobody uses
  // it any more.
  await Promise.all(people.map((person) => person.kill()))
  await service.close()
  rmSync(directory, { recursive: true })
})

type Computer = Awaited<ReturnType<typeof arrive>>

/**
 * A folder of its own gives each computer separate storage, so a second one starts without the
 * first one's keys.
 */
const newFolder = () => join(directory, crypto.randomUUID())
const remember = (person: Person) => {
  people.push(person)
  return person
}
const newcomer = () => arrive(createPerson({ service, directory: newFolder() }))

/**
 * Takes a promise, so that a new person and another computer of a known one can both be passed in
 * directly.
 */
async function arrive(arriving: Promise<Person>) {
  const person = remember(await arriving)
  const { environment, userId } = person
  const identity = createDeviceIdentity(environment)
  const device = createThisDevice({ ...environment, identity, platform: 'desktop' })
  // Keys are wrapped only for devices the service lists, so a computer has to be registered before
  // others can give it one.
  await device.ensureDeviceRegistered(userId)
  const keys = createConversationKeys({ ...environment, device })
  return { person, userId, device, keys, backend: environment.backend }
}

/**
 * Goes past openDirectChat, which would make a key, hand it out and mark it unsettled.
 */
async function startChat(from: Computer, to: Computer) {
  const { data } = await from.backend
    .rpc('create_direct', { target_user_id: to.userId })
    .single<{ conversation_id: string }>()
  return data!.conversation_id
}

test('a key reaches the other person, and their next computer; then a repair costs one request', async () => {
  const [anna, boris] = await Promise.all([newcomer(), newcomer()])
  const chat = await startChat(anna, boris)
  const key = createConversationKey()
  await anna.keys.storeConversationKey(chat, key, anna.userId)
  // Only Boris is named, so Anna's own device gets no copy at the service. The repair below makes
  // up for that.
  const receipts = await anna.keys.giveConversationKey(chat, key, anna.userId, [boris.userId])
  expect(receipts.get(boris.userId)).toEqual({ devices: 1, stored: 1 })
  expect(await boris.keys.resolveConversationKey(chat, boris.userId)).toEqual(key)
  boris.keys.stop() // or he would help before Anna does

  const laptop = await arrive(boris.person.anotherComputer(newFolder()))
  // The laptop registered after the key was handed out, so no copy exists for it. The lookup also
  // asks the other devices for one.
  expect(await laptop.keys.resolveConversationKey(chat, boris.userId)).toBeNull()
  expect(await anna.keys.repairAvailableConversationKeyCopies(anna.userId)).toEqual({
    repairedConversations: 1,
    wrappedCopies: 2, // the laptop's and Anna's own, which nobody has made yet
  })
  expect(await laptop.keys.resolveConversationKey(chat, boris.userId)).toEqual(key)

  // With nothing missing, a repair ends after asking what is missing, before it touches identities
  // or keys. That question is the one request counted here.
  const before = anna.person.network.seen.length
  expect(await anna.keys.repairAvailableConversationKeyCopies(anna.userId)).toEqual({
    repairedConversations: 0,
    wrappedCopies: 0,
  })
  expect(anna.person.network.seen.length - before).toBe(1)
})

test("a service that can't tell what is missing gets every copy", async () => {
  const [anna, boris] = await Promise.all([newcomer(), newcomer()])
  const chat = await startChat(anna, boris)
  const key = createConversationKey()
  // Inherits the whole client and replaces only rpc. The renamed function doesn't exist, which
  // makes the repair work out the copies from members and devices itself.
  const backend = Object.create(anna.backend, {
    rpc: {
      value: (name: string, values: object) =>
        anna.backend.rpc(name === 'missing_key_copies' ? 'not_there_yet' : name, values),
    },
  })
  const keys = createConversationKeys({ ...anna.person.environment, backend, device: anna.device })
  await keys.storeConversationKey(chat, key, anna.userId)
  // One chat with two members and one device each: two copies in one conversation.
  expect(await keys.repairAvailableConversationKeyCopies(anna.userId)).toEqual({
    repairedConversations: 1,
    wrappedCopies: 2,
  })
  expect(await boris.keys.resolveConversationKey(chat, boris.userId)).toEqual(key)
})

test('of two people who made a key for the same chat, the later one takes the copy that was stored', async () => {
  const [anna, boris] = await Promise.all([newcomer(), newcomer()])
  const chat = await startChat(anna, boris)
  const [lost, kept] = [createConversationKey(), createConversationKey()]
  // Stored without a partner's name, the key isn't marked unsettled, so below only the difference
  // between the keys decides.
  await anna.keys.storeConversationKey(chat, lost) // and then her network was gone
  // Moves the promise 61 seconds back, past the minute in which only Anna is asked for the key. It
  // touches every chat in the service, which does no harm as each test starts its own.
  await service.query(`update public.conversations set key_promised_at = now() - interval '61 s'`)
  await startChat(boris, anna)
  await boris.keys.storeConversationKey(chat, kept)
  await boris.keys.giveConversationKey(chat, kept, boris.userId, [anna.userId, boris.userId])
  // Anna comes too late: the copies Boris stored must stay, and her call must not fail over it.
  await anna.keys.giveConversationKey(chat, lost, anna.userId, [anna.userId, boris.userId])

  // True because the service's copy differs from the key she kept; Boris finds his own key there
  // and gets false.
  expect(await anna.keys.adoptConversationKeyCopy(chat, anna.userId)).toBe(true)
  expect(await boris.keys.adoptConversationKeyCopy(chat, boris.userId)).toBe(false)
  expect(await anna.keys.resolveConversationKey(chat, anna.userId)).toEqual(kept)
})

test('a device with an impossible public key keeps nobody else from theirs', async () => {
  const [anna, boris] = await Promise.all([newcomer(), newcomer()])
  const chat = await startChat(anna, boris)
  const key = createConversationKey()
  const broken = {
    user_id: boris.userId,
    name: 'x',
    platform: 'desktop',
    public_key: toBase64(new Uint8Array(32)),
  }
  // Before and behind the good one.
  for (const first of '0f')
    await boris.backend
      .from('devices')
      .insert({ ...broken, id: first + crypto.randomUUID().slice(1) })
      .throwOnError()
  // Copies go out in order of device id, so ids beginning with 0 and f put the broken devices
  // towards either end, and a failure at one of them could stop the good one's turn.
  const receipts = await anna.keys.giveConversationKey(chat, key, anna.userId, [boris.userId])
  // Two broken devices and the good one are counted, but a key that can't be wrapped is reported
  // as not stored instead of thrown.
  expect(receipts.get(boris.userId)).toEqual({ devices: 3, stored: 1 })
  expect(await boris.keys.resolveConversationKey(chat, boris.userId)).toEqual(key)
})

test('a first sign-in makes one identity and one device, whoever asks first', async () => {
  const { environment, userId } = await createPerson({ service, directory: newFolder() }).then(remember)
  const identity = createDeviceIdentity(environment)
  const device = createThisDevice({ ...environment, identity, platform: 'desktop' })
  // All four calls start before any of them has finished, so each could find no identity yet and
  // make one.
  const [registered, local] = await Promise.all([
    device.ensureDeviceRegistered(userId),
    device.getLocalDeviceIdentity(userId),
    device.touchDevicePresence(userId),
    device.ensureDeviceRegistered(userId),
  ])
  // A second registration would show up here as another row.
  const { data } = await environment.backend.from('devices').select('id,public_key').eq('user_id', userId)
  expect(data).toEqual([{ id: local.id, public_key: toBase64(local.identity.publicKey) }])
  expect(registered).toEqual(local)
  // A new object on the same environment finds the same identity, so it was stored and doesn't
  // live only in the first object.
  expect(await createDeviceIdentity(environment).getOrCreateDeviceIdentity()).toEqual(local.identity)
})

test('a computer that was signed out from elsewhere learns of it and registers no more', async () => {
  const anna = await newcomer()
  const { id } = await anna.device.getLocalDeviceIdentity(anna.userId)
  const laptop = await arrive(anna.person.anotherComputer(newFolder()))
  const other = await laptop.device.getLocalDeviceIdentity(anna.userId)
  await anna.device.ensureDeviceRegistered(anna.userId) // her password has given her a new session
  const { error } = await laptop.backend.rpc('remote_sign_out_device', {
    target_device_id: id,
    current_device_id: other.id,
  })
  // Makes sure that the sign-out went through, so that the rejections below come from it.
  expect(error).toBeNull()
  await expect(anna.device.ensureDeviceRegistered(anna.userId)).rejects.toThrow(RemoteDeviceSignedOutError)
  // The first rejection must not lead to a quiet new registration, so the device is turned away
  // again.
  await expect(anna.device.touchDevicePresence(anna.userId)).rejects.toThrow(RemoteDeviceSignedOutError)
})

test('many keys stored at once all stand in the index, and a wipe leaves none behind', async () => {
  const { keys, person } = await newcomer()
  // Matches the names under which the store keeps secrets. The index has another ending and lies
  // in the other storage, so it isn't counted.
  const secrets = () => [...person.disk.secure.values.keys()].filter((name) => name.endsWith('.key.v1'))
  const chats = Array.from({ length: 50 }, (_, at) => `chat-${at}`)
  // Fifty writers change one index together. If one saved over another's list, a chat would be
  // missing from it.
  await Promise.all(chats.map((chat) => keys.storeConversationKey(chat, createConversationKey())))
  expect(secrets()).toHaveLength(50)

  // Stands for a restart: its memory is empty, so the ids can only come from the index. Listing
  // and clearing never use the device, hence the empty object.
  const restarted = createConversationKeys({ ...person.environment, device: {} as ThisDevice })
  expect(await restarted.listStoredConversationKeyIds()).toEqual(new Set(chats))
  await restarted.clearStoredConversationKeys(['chat-7'])
  expect(secrets()).toHaveLength(49)
  // Without ids the wipe goes by the index alone, so a secret it didn't name would remain and show
  // here.
  await restarted.clearStoredConversationKeys()
  expect(secrets()).toEqual([])
})
