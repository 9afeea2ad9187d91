// A direct chat whose making was cut off has no key. Whoever writes into it finishes it, or the text would wait
// for ever.
import { inBackground } from '../../../lib/work/matter.ts'
import type { Outbox } from '../../outbox/index.ts'
import type { Chats } from '../chats.ts'

export function finishChats({
  chats,
  outbox,
  keyOf,
  startDirect,
  userId,
}: {
  chats: Chats
  outbox: Outbox
  keyOf: (conversationId: string) => Promise<Uint8Array | null>
  startDirect: (personId: string) => Promise<unknown>
  userId: string
}): () => void {
  async function finish(conversationId: string) {
    const row = chats.conversation(conversationId)
    const peer = row?.members.find(({ id }) => id !== userId)
    if (row?.type !== 'direct' || !peer || (await keyOf(conversationId))) return
    await startDirect(peer.id)
    if (await keyOf(conversationId)) await outbox.flushOutbox(true)
  }

  return outbox.observeOutbox((messages) => {
    const failed = messages.filter(({ status }) => status === 'failed')
    for (const id of new Set(failed.map(({ conversationId }) => conversationId))) inBackground(finish(id))
  })
}
