// Fills a chat in seconds: both people write through the real messaging, only without windows.
import type { Service } from '../dev/service/index.ts'
import { startComputer } from '../src/accounts/testing/computer.ts'
import { encryptMessage } from '../src/messaging/crypto/index.ts'

/** As many as the service takes at once. */
const TOGETHER = 10

/** The people write in turns, ten messages each. */
export async function writeHistory(
  service: Service,
  conversationId: string,
  people: readonly { login: string; password: string }[],
  texts: readonly string[],
) {
  const writers = await Promise.all(people.map((person) => signIn(service, conversationId, person)))
  for (let start = 0; start < texts.length; start += TOGETHER) {
    const writer = writers[(start / TOGETHER) % writers.length]
    await writer.write(texts.slice(start, start + TOGETHER))
  }
  for (const { leave } of writers) leave()
}

async function signIn(
  service: Service,
  conversationId: string,
  { login, password }: { login: string; password: string },
) {
  const { accounts, foundation, user, kill } = startComputer(service)
  await accounts.signInWithPassword(login, password)
  const senderId = user()!.id
  const key = await foundation.keys.resolveConversationKey(conversationId, senderId)

  const seal = (text: string) => {
    const id = crypto.randomUUID()
    const envelope = encryptMessage(text, key!, { conversationId, messageId: id })
    return { id, conversationId, senderId, kind: 'text' as const, envelope }
  }
  return {
    write: (texts: string[]) => foundation.service!.writes.insertEncryptedMessageBatch(texts.map(seal)),
    leave: kill,
  }
}
