// Whose key a direct chat gets. Either person may begin the chat, and lose the line before any device has its key;
// after a minute the service then asks the other one. So a key made here counts only once the service holds this
// device's copy of it, which is therefore stored before all others.
import { createConversationKey } from '../crypto/index.ts'
import type { ThisDevice } from '../device/index.ts'
import type { KeyCopies } from './keyCopies.ts'
import type { KeyStore } from './keyStore.ts'
import type { ConversationKeys } from './types.ts'

/** For a minute the service asks nobody else. Whatever begins within this time has arrived by then, or never will. */
const ASKED_MS = 10_000

export function createDirectKeys({
  copies,
  store,
  device,
  adopt,
  give,
  now,
}: {
  copies: () => KeyCopies
  store: KeyStore
  device: Pick<ThisDevice, 'ensureDeviceRegistered'>
  adopt: ConversationKeys['adoptConversationKeyCopy']
  give: ConversationKeys['giveConversationKey']
  now: () => number
}) {
  /** When this device was asked to make a chat's key. */
  const asked = new Map<string, number>()

  async function open(personId: string) {
    const time = now()
    const chat = await copies().openDirect(personId)
    if (chat.created) asked.set(chat.id, time)
    return chat
  }

  /** The chat's key, whoever made it. Null while that can't be said: another device then knows. */
  async function settle(conversationId: string, userId: string): Promise<Uint8Array | null> {
    const isSettled = async () => {
      await adopt(conversationId, userId)
      return !store.unsettledWith(conversationId)
    }
    const person = store.unsettledWith(conversationId)
    const key = store.known(conversationId)
    if (!person || !key || (await isSettled())) return store.known(conversationId) ?? null
    const isAsked = Math.abs(now() - (asked.get(conversationId) ?? 0)) < ASKED_MS
    if (isAsked || (await open(person)).created) {
      await give(conversationId, key, userId, [userId, person])
      if (await isSettled()) return store.known(conversationId) ?? null
    }
    const local = await device.ensureDeviceRegistered(userId)
    if (local) await copies().request(conversationId, local.id)
    return null
  }

  return {
    settle,

    async openDirectChat(personId: string, userId: string) {
      const { id, created } = await open(personId)
      if (!created) return { id, created }
      const key = (await store.read(id)) ?? createConversationKey()
      await store.put(id, key, personId)
      // A failure doesn't undo the chat: its key is handed out before the first message, or by the next repair.
      const receipts = await give(id, key, userId, [userId, personId]).catch(() => null)
      return { id, created, receipt: receipts?.get(personId) }
    },
  }
}
