// The keys that this computer keeps. Secure storage can't be listed, so an index beside it names them.
import type { TextStore } from '../../service/surroundings.ts'
import { fromBase64, toBase64 } from '../crypto/index.ts'
import { createStoredRecord } from './storedRecord.ts'

const INDEX = 'ruvo.conversation.key-index.v1'
const UNSETTLED = 'ruvo.conversation.unsettled-keys.v1'
const secretName = (conversationId: string) => `ruvo.conversation.${conversationId}.key.v1`

export type KeyStore = ReturnType<typeof createKeyStore>

export function createKeyStore({ secure, keyValue }: { secure: TextStore; keyValue: TextStore }) {
  const memory = new Map<string, Uint8Array>()
  const index = createStoredRecord({ store: keyValue, name: INDEX, read: readIndex, write: indexText })
  /** By direct chat the person it is with, while its key was made here and may not be the one that counts. */
  const unsettled = createStoredRecord({
    store: keyValue,
    name: UNSETTLED,
    read: (text) => new Map(JSON.parse(text ?? '[]') as [string, string][]),
    write: (people) => (people.size ? JSON.stringify([...people]) : null),
  })
  let partners: ReadonlyMap<string, string> = new Map()

  async function addToIndex(conversationId: string) {
    const known = await index.get()
    if (known.has(conversationId)) return
    known.add(conversationId)
    await index.save()
  }

  return {
    ids: async () => new Set(await index.get()),
    known: (conversationId: string) => memory.get(conversationId),
    /** Of a key in memory: the other person, while it isn't settled whose key the chat gets. */
    unsettledWith: (conversationId: string) => partners.get(conversationId),

    async read(conversationId: string): Promise<Uint8Array | undefined> {
      const known = memory.get(conversationId)
      if (known) return known
      const [stored, people] = await Promise.all([secure.get(secretName(conversationId)), unsettled.get()])
      if (!stored) return undefined
      partners = people
      await addToIndex(conversationId)
      const key = memory.get(conversationId) ?? fromBase64(stored)
      memory.set(conversationId, key)
      return key
    },

    async put(conversationId: string, key: Uint8Array, unsettledWith?: string) {
      if (unsettledWith) {
        const people = await unsettled.get()
        partners = people.set(conversationId, unsettledWith)
        await unsettled.save()
      }
      memory.set(conversationId, key)
      // The name goes first: a secret that no index names would survive a wipe.
      await addToIndex(conversationId)
      await secure.set(secretName(conversationId), toBase64(key))
      if (!unsettledWith && (await unsettled.get()).delete(conversationId)) await unsettled.save()
    },

    async remove(conversationIds?: readonly string[]) {
      const [known, people] = await Promise.all([index.get(), unsettled.get()])
      const going = conversationIds ?? [...known]
      if (!conversationIds) memory.clear()
      for (const id of going) memory.delete(id)
      await Promise.all(going.map((id) => secure.remove(secretName(id))))
      for (const id of going) known.delete(id)
      const settled = going.filter((id) => people.delete(id))
      await Promise.all([index.save(), settled.length && unsettled.save()])
    },
  }
}

function readIndex(text: string | null): Set<string> {
  try {
    const list: unknown = JSON.parse(text ?? '[]')
    return new Set(Array.isArray(list) ? list.filter((id) => typeof id === 'string' && id) : [])
  } catch {
    return new Set()
  }
}

const indexText = (ids: Set<string>) => (ids.size ? JSON.stringify([...ids].toSorted()) : null)
