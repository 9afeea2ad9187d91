// The keys that this computer keeps. Secure storage can't be listed, so an index beside it names them.
import type { TextStore } from '../../service/surroundings.ts'
import { fromBase64, toBase64 } from '../crypto/index.ts'

const INDEX = 'ruvo.conversation.key-index.v1'
const secretName = (conversationId: string) => `ruvo.conversation.${conversationId}.key.v1`

export function createKeyStore({ secure, keyValue }: { secure: TextStore; keyValue: TextStore }) {
  const memory = new Map<string, Uint8Array>()
  let index: Promise<Set<string>> | undefined
  let writing: Promise<void> = Promise.resolve()
  let written: Promise<void> | undefined

  const ids = () => (index ??= keyValue.get(INDEX).then(readIndex))

  /** Stores the index as it stands when its turn comes: many changes at once cost one write and lose none. */
  function writeIndex(): Promise<void> {
    written ??= writing = writing
      .catch(() => {})
      .then(async () => {
        written = undefined
        const sorted = [...(await ids())].toSorted()
        await (sorted.length ? keyValue.set(INDEX, JSON.stringify(sorted)) : keyValue.remove(INDEX))
      })
    return written
  }

  async function addToIndex(conversationId: string) {
    const known = await ids()
    if (known.has(conversationId)) return
    known.add(conversationId)
    await writeIndex()
  }

  return {
    ids: async () => new Set(await ids()),
    known: (conversationId: string) => memory.get(conversationId),

    async read(conversationId: string): Promise<Uint8Array | undefined> {
      const known = memory.get(conversationId)
      if (known) return known
      const stored = await secure.get(secretName(conversationId))
      if (!stored) return undefined
      await addToIndex(conversationId)
      const key = memory.get(conversationId) ?? fromBase64(stored)
      memory.set(conversationId, key)
      return key
    },

    async put(conversationId: string, key: Uint8Array) {
      memory.set(conversationId, key)
      // The name goes first: a secret that no index names would survive a wipe.
      await addToIndex(conversationId)
      await secure.set(secretName(conversationId), toBase64(key))
    },

    async remove(conversationIds?: readonly string[]) {
      const known = await ids()
      const going = conversationIds ?? [...known]
      if (!conversationIds) memory.clear()
      for (const id of going) memory.delete(id)
      await Promise.all(going.map((id) => secure.remove(secretName(id))))
      for (const id of going) known.delete(id)
      await writeIndex()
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
