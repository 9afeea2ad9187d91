/*
 * Finds the keys of conversations for this device and hands them on to others. A lookup tries the
 * local store, then this device's copy at the service, and otherwise asks the other devices for
 * one. Whoever sends goes through sendingKey, which for a direct chat begun here first settles
 * whose key counts. Calls for one conversation at the same time share a promise, and a counter
 * raised by clearing makes lookups that began earlier give up. A key fetched from the service
 * starts a delayed repair, in which this device wraps keys for devices that lack them.
 */
import type { SupabaseClient } from '@supabase/supabase-js'

import { inLanes } from '../../lib/work/inLanes.ts'
import type { TextStore } from '../../service/surroundings.ts'
import { toBase64 } from '../crypto/index.ts'
import type { ThisDevice } from '../device/index.ts'
import { createDirectKeys } from './directKeys.ts'
import { createKeyCopies, type Device } from './keyCopies.ts'
import { createKeyStore } from './keyStore.ts'
import type { ConversationKeys, KeyReceipt, KeyRepair } from './types.ts'

/** Wrapping is cheap, the way to the service isn't; more at once would crowd out what people wait for. */
const WIDTH = 4
/** A device that got a key can now help others; several keys arrive together. */
const HELP_AFTER_MS = 5_000

/**
 * Without a backend, stored keys can still be read and a repair reports zeros, while work that
 * needs the service fails with backend_not_configured.
 */
export function createConversationKeys({
  backend,
  secure,
  keyValue,
  device,
  now,
}: {
  backend: SupabaseClient | null
  secure: TextStore
  keyValue: TextStore
  device: Pick<ThisDevice, 'ensureDeviceRegistered' | 'getLocalDeviceIdentity'>
  now: () => number
}): ConversationKeys {
  const store = createKeyStore({ secure, keyValue })
  const copies = backend && createKeyCopies({ client: backend })
  // These maps hold work only while it runs. They are no cache: after a null or a failure the next
  // call starts anew.
  const resolving = new Map<string, Promise<Uint8Array | null>>()
  const adopting = new Map<string, Promise<boolean>>()
  const settling = new Map<string, Promise<Uint8Array | null>>()
  let listener: Parameters<ConversationKeys['setConversationKeyStoredListener']>[0] = null
  let helping: ReturnType<typeof setTimeout> | undefined
  /** Rises when keys are forgotten: whatever began before must not bring them back or hand them out. */
  let generation = 0

  // A function and not a value, so that a missing backend fails when the service is needed and not
  // when the keys are created.
  const service = () => {
    if (!copies) throw new Error('backend_not_configured')
    return copies
  }

  async function keep(conversationId: string, key: Uint8Array, userId?: string) {
    // Stored without a partner's name, the key also loses its unsettled mark: keeping a key here
    // declares it the one that counts. The listener hears of it only once it is stored.
    await store.put(conversationId, key)
    if (userId) listener?.({ userId, conversationId })
  }

  function helpSoon(userId: string) {
    // The first key sets the timer and later ones don't move it: keys arriving after 0, 1 and 3
    // seconds lead to a single repair at 5 seconds.
    helping ??= setTimeout(() => {
      helping = undefined
      void repair(userId).catch(() => {}) // the next event or return to the window repairs again
    }, HELP_AFTER_MS)
  }

  async function resolve(conversationId: string, userId: string): Promise<Uint8Array | null> {
    const began = generation
    const stored = await store.read(conversationId)
    if (stored || !copies) return stored ?? null
    const local = await device.ensureDeviceRegistered(userId)
    if (!local) return null
    const key = await copies.read(conversationId, local)
    // Checked after the slow requests and before anything is stored, or a wipe in between would be
    // undone by this key.
    if (began !== generation) return null
    // Both "none" and "unreadable" need a fresh copy from another device. Null means not yet, and
    // the caller has to ask again later.
    if (typeof key === 'string') {
      await copies.request(conversationId, local.id)
      return null
    }
    // Another copy of the engine's work may have stored a key meanwhile, as for a chat made just now.
    const newer = store.known(conversationId)
    if (newer) return newer
    await keep(conversationId, key, userId).catch(() => {}) // it opens the chat all the same, and can be had again
    helpSoon(userId)
    return key
  }

  // Replaces the kept key by the service's copy and says whether that changed it. Without a kept
  // key or a readable copy it does nothing and answers false.
  async function adopt(conversationId: string, userId: string): Promise<boolean> {
    const began = generation
    const local = await device.ensureDeviceRegistered(userId)
    const kept = await store.read(conversationId)
    if (!local || !kept) return false
    const key = await service().read(conversationId, local)
    if (began !== generation || typeof key === 'string') return false
    const changed = toBase64(key) !== toBase64(kept)
    // An equal copy is kept too while the chat is unsettled, since that removes the mark; the
    // answer is still false.
    if (changed || store.unsettledWith(conversationId)) await keep(conversationId, key, userId)
    return changed
  }

  async function give(
    conversationId: string,
    key: Uint8Array,
    userId: string,
    people: readonly string[],
  ): Promise<Map<string, KeyReceipt>> {
    // Each person starts at zero, so somebody without devices still has a receipt. With three
    // devices, one of them refused, it ends as 3 devices and 2 stored.
    const receipts = new Map(
      people.map((person): [string, KeyReceipt] => [person, { devices: 0, stored: 0 }]),
    )
    const [{ id }, devices] = await Promise.all([
      device.getLocalDeviceIdentity(userId),
      service().devicesOf(people),
    ])
    const one = async (recipient: Device) => {
      const receipt = receipts.get(recipient.user_id)!
      receipt.devices += 1
      if (await service().store(conversationId, key, recipient, id)) receipt.stored += 1
    }
    // From its own copy a device knows later that its key is the one that counts.
    const own = devices.find((recipient) => recipient.id === id)
    // Awaited before the lanes start, so no other device can get the key ahead of this one. There
    // is no own device in the list when the user isn't among the people.
    if (own) await one(own)
    await inLanes(
      devices.filter((recipient) => recipient !== own),
      WIDTH,
      one,
    )
    return receipts
  }

  /** A key that can't be delivered to one device is no reason to leave the others without. */
  async function repair(userId: string): Promise<KeyRepair> {
    const missing = (await copies?.missing(userId)) ?? []
    // One chat may lack several copies: two devices missing the same key count as one conversation
    // and two wrapped copies.
    const repaired = new Set<string>()
    let wrappedCopies = 0
    if (!missing.length) return { repairedConversations: 0, wrappedCopies }
    const began = generation
    const { id } = await device.getLocalDeviceIdentity(userId)
    await inLanes(missing, WIDTH, async (copy) => {
      const conversationId = copy.conversation_id
      // Chats whose key isn't kept here are passed over, because sendingKey would go to the
      // service for each of them.
      if (began !== generation || !(await store.read(conversationId))) return
      // Not the key just read: an unsettled one may still give way to the other person's and must
      // not be spread.
      const key = await sendingKey(conversationId, userId).catch(() => null)
      if (!key) return
      const recipient = { id: copy.recipient_device_id, public_key: copy.public_key }
      const isStored = await service()
        .store(conversationId, key, recipient, id)
        .catch(() => false)
      if (!isStored) return
      repaired.add(conversationId)
      wrappedCopies += 1
    })
    return { repairedConversations: repaired.size, wrappedCopies }
  }

  function stop() {
    clearTimeout(helping)
    // A leftover handle would keep helpSoon from ever setting a timer again. A repair that already
    // runs isn't stopped.
    helping = undefined
  }

  /** Callers at the same time share one piece of work for each conversation. */
  function shared<T>(running: Map<string, Promise<T>>, conversationId: string, work: () => Promise<T>) {
    const other = running.get(conversationId)
    if (other) return other
    // After a wipe another run may stand under the same id, so a finished one removes only itself.
    const run = work().finally(() => {
      if (running.get(conversationId) === run) running.delete(conversationId)
    })
    running.set(conversationId, run)
    return run
  }

  const resolveConversationKey = async (conversationId: string, userId: string) =>
    store.known(conversationId) ?? shared(resolving, conversationId, () => resolve(conversationId, userId))

  const direct = createDirectKeys({ copies: service, store, device, adopt, give, now })

  async function sendingKey(conversationId: string, userId: string) {
    // Comes before the question below, because reading a key from disk also loads the marks of
    // unsettled chats. Once a chat is settled, a key in memory costs no request.
    const key = await resolveConversationKey(conversationId, userId)
    if (!store.unsettledWith(conversationId)) return key
    return shared(settling, conversationId, () => direct.settle(conversationId, userId))
  }

  return {
    storeConversationKey: keep,
    async moveConversationKey(from, conversationId, userId) {
      const key = await store.read(from)
      if (!key) return null
      await keep(conversationId, key, userId)
      // Only after the key is kept under its new id: a failure in between leaves it twice rather
      // than nowhere.
      await store.remove([from])
      helpSoon(userId) // the members may have waited for it
      return key
    },
    resolveConversationKey,
    knownConversationKey: store.known,
    sendingKey,
    knownSendingKey: (conversationId) =>
      store.unsettledWith(conversationId) ? undefined : store.known(conversationId),
    async openDirectChat(personId, userId) {
      const { id, created, receipt } = await direct.openDirectChat(personId, userId)
      if (!created) return { id, missingKeys: (await sendingKey(id, userId)) ? 0 : 1 }
      // Reads back this device's copy to settle the key just handed out. If that fails, the next
      // sendingKey tries again.
      await sendingKey(id, userId).catch(() => null)
      // One stored copy among the other person's devices is enough for 0; none, or a handout that
      // failed, gives 1.
      return { id, missingKeys: receipt?.stored ? 0 : 1 }
    },
    adoptConversationKeyCopy: (conversationId, userId) =>
      shared(adopting, conversationId, () => adopt(conversationId, userId)),
    listStoredConversationKeyIds: store.ids,
    async clearStoredConversationKeys(conversationIds) {
      // Raised before the first await, so that lookups under way notice. The counter is shared by
      // all chats: clearing one can also end another's lookup with null.
      generation += 1
      stop()
      // Later callers must start their own run instead of joining one that began before the wipe.
      for (const id of conversationIds ?? [...resolving.keys()]) resolving.delete(id)
      for (const id of conversationIds ?? [...settling.keys()]) settling.delete(id)
      await store.remove(conversationIds)
    },
    setConversationKeyStoredListener(next) {
      listener = next
    },

    giveConversationKey: give,
    repairAvailableConversationKeyCopies: repair,

    async shareConversationKeysWithLinkedDevice(userId, linked) {
      const { id } = await device.getLocalDeviceIdentity(userId)
      await service().announceDevice(userId, linked, new Date(now()).toISOString())
      const active = await service().conversations(userId)
      const recipient = { id: linked.id, public_key: linked.publicKey }
      let transferred = 0
      await inLanes([...active], WIDTH, async (conversationId) => {
        const key = await sendingKey(conversationId, userId)
        if (key && (await service().store(conversationId, key, recipient, id))) transferred += 1
      })
      // The total counts chats without a usable key too: of 5 chats, 4 with a key and one copy
      // refused, 3 are transferred.
      return { transferred, total: active.size }
    },
    loadActiveConversationIds: (userId) => service().conversations(userId),
    stop,
  }
}
