import type { TextStore } from '../../../service/surroundings.ts'
import { unheardMessages } from './keys.ts'

type Entry = [messageId: string, since: number]

/** Nobody waits longer for an answer, and it would come as a surprise. */
const LONGEST_MS = 86_400_000

/** Messages of this computer that a room's agents haven't been told of yet: the line was down, or Talvek was closed. */
export function createUnheardMessages({ secure }: { secure: TextStore }) {
  let last: Promise<unknown> = Promise.resolve()

  async function read(key: string): Promise<Entry[]> {
    const entries = JSON.parse((await secure.get(key)) ?? '[]') as Entry[]
    return entries.filter(([, since]) => Date.now() - since < LONGEST_MS)
  }

  /** One after another: each reads what the one before has written. */
  function change(userId: string, conversationId: string, edit: (entries: Entry[]) => Entry[]) {
    const key = unheardMessages(userId, conversationId)
    const change = last.then(async () => {
      const entries = edit(await read(key))
      await (entries.length ? secure.set(key, JSON.stringify(entries)) : secure.remove(key))
    })
    last = change.catch(() => {})
    return change
  }

  return {
    async unheardMessages(userId: string, conversationId: string): Promise<string[]> {
      await last
      return (await read(unheardMessages(userId, conversationId))).map(([id]) => id)
    },

    keepUnheard: (userId: string, conversationId: string, messageIds: readonly string[]): Promise<void> =>
      change(userId, conversationId, (entries) => [
        ...entries.filter(([id]) => !messageIds.includes(id)),
        ...messageIds.map((id): Entry => [id, Date.now()]),
      ]),

    forgetUnheard: (userId: string, conversationId: string, messageId: string): Promise<void> =>
      change(userId, conversationId, (entries) => entries.filter(([id]) => id !== messageId)),
  }
}
