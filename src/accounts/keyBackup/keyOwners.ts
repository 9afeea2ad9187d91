import type { TextStore } from '../../service/surroundings.ts'
import { items } from '../storedItems.ts'

export type KeyOwners = ReturnType<typeof createKeyOwners>

/** Several people may sign in on one computer, and its keys lie together: this remembers whose they are. */
export function createKeyOwners({ keyValue }: { keyValue: TextStore }) {
  let reading: Promise<Map<string, Set<string>>> | undefined
  let last: Promise<void> = Promise.resolve()
  let waiting: Promise<void> | undefined

  const owners = () => (reading ??= keyValue.get(items.keyOwners).then(parse))

  async function writeAfter(before: Promise<void>) {
    await before.catch(() => {})
    waiting = undefined
    const lists = [...(await owners())].map(([userId, ids]) => [userId, [...ids]])
    await keyValue.set(items.keyOwners, JSON.stringify(Object.fromEntries(lists)))
  }

  /** Many changes at once cost one write. */
  const write = () => (waiting ??= last = writeAfter(last))

  return {
    of: async (userId: string): Promise<ReadonlySet<string>> => (await owners()).get(userId) ?? new Set(),

    async add(userId: string, conversationIds: Iterable<string>) {
      const all = await owners()
      const own = all.get(userId) ?? new Set()
      const before = own.size
      for (const id of conversationIds) own.add(id)
      all.set(userId, own)
      if (own.size > before) await write()
    },

    /** Forgets a person. Gives the conversations whose keys others here still need. */
    async remove(userId: string): Promise<ReadonlySet<string>> {
      const all = await owners()
      all.delete(userId)
      await write()
      return new Set([...all.values()].flatMap((ids) => [...ids]))
    },
  }
}

function parse(text: string | null): Map<string, Set<string>> {
  try {
    const lists = JSON.parse(text ?? '{}') as Record<string, string[]>
    return new Map(Object.entries(lists).map(([userId, ids]) => [userId, new Set(ids)]))
  } catch {
    return new Map()
  }
}
