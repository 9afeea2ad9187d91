// Fills a chat in seconds: both people write through the real messaging, only without windows.
import { vi } from 'vitest'

import type { Service } from '../dev/service/index.ts'
import { startComputer } from '../src/accounts/testing/computer.ts'
import { encryptMessage } from '../src/messaging/crypto/index.ts'

/** As many as the service takes at once. */
const TOGETHER = 10

/** Signs the people in once more. Their windows must still be open: a key that is in no backup yet comes from them. */
export async function openHistory(
  service: Service,
  conversationId: string,
  people: readonly { login: string; password: string }[],
) {
  const writers = await Promise.all(people.map((person) => signIn(service, conversationId, person)))
  return {
    /** They write in turns, ten messages each, and leave. */
    async write(texts: readonly string[]) {
      for (let start = 0; start < texts.length; start += TOGETHER) {
        const writer = writers[(start / TOGETHER) % writers.length]
        await writer.write(texts.slice(start, start + TOGETHER))
      }
      for (const { leave } of writers) leave()
    },
  }
}

async function signIn(
  service: Service,
  conversationId: string,
  { login, password }: { login: string; password: string },
) {
  const { accounts, foundation, user, kill } = startComputer(service)
  await accounts.signInWithPassword(login, password)
  const senderId = user()!.id
  const key = await vi.waitFor(
    async () => {
      const found = await foundation.keys.resolveConversationKey(conversationId, senderId)
      if (!found) throw new Error(`${login} has no key of the chat`)
      return found
    },
    { timeout: 20_000, interval: 250 },
  )

  const seal = (text: string) => {
    const id = crypto.randomUUID()
    const envelope = encryptMessage(text, key, { conversationId, messageId: id })
    return { id, conversationId, senderId, kind: 'text' as const, envelope }
  }
  return {
    write: (texts: string[]) => foundation.service!.writes.insertEncryptedMessageBatch(texts.map(seal)),
    leave: kill,
  }
}
