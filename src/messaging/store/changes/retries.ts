// Sends once more what had failed: at once, where the outbox would still have waited, or anew, where it gave up.
import type { LocalCache } from '../../cache/index.ts'
import type { Outbox } from '../../outbox/index.ts'
import type { Message } from '../../types.ts'
import type { Chats } from '../chats.ts'
import { NO_STORE, type Sends } from './sends.ts'

export function createRetries({
  chats,
  outbox,
  sends,
  cache,
}: {
  chats: Chats
  outbox: Outbox
  sends: Sends
  cache: () => LocalCache | null
}) {
  /** An album arrives as one only when it is sent as one. */
  function companions(message: Message): Message[] {
    const albumOf = ({ attachment }: Message) => attachment?.album
    const album = albumOf(message)
    if (!album) return [message]
    return chats
      .window(message.conversationId)
      .filter((other) => other.status === 'failed' && albumOf(other)?.id === album.id)
      .toSorted((a, b) => albumOf(a)!.index - albumOf(b)!.index)
  }

  return {
    /** Sends what had failed once more, under its old id: however often it is tried, it arrives once. */
    async retryMessage(conversationId: string, messageId: string) {
      const message = chats.message(conversationId, messageId)
      if (message?.status !== 'failed') return
      const messages = companions(message)
      for (const { id } of messages)
        chats.changeMessage(conversationId, id, (copy) => ({ ...copy, status: 'sending' }))
      try {
        const entries = (await cache()?.outbox()) ?? []
        const isQueued = entries.some(({ items }) => items.some((item) => item.message.id === messageId))
        if (isQueued) await outbox.flushOutbox(true)
        else if (message.kind === 'text') await sends.deliverText(message)
        else if (!(await sends.queue(messages))) throw new Error(NO_STORE)
      } catch (error) {
        sends.fail(messages)
        throw error
      }
    },
  }
}
