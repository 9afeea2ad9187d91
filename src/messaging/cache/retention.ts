import type { Message } from '../types.ts'

export type Retention = ReturnType<typeof createRetention>

/** Changes of the auto-delete period, for what was on its way into the cache when they came. */
export function createRetention() {
  const changes = new Map<string, { at: string; expiresAt?: string }>()
  return {
    set(conversationId: string, at: string, expiresAt?: string) {
      changes.set(conversationId, { at, expiresAt })
    },
    /** What still waits to be sent is exempt: its time begins when the service has it. */
    apply: (message: Message): Message => {
      const change = changes.get(message.conversationId)
      if (message.status === 'sending' || message.status === 'failed') return message
      if (!change || message.createdAt > change.at || message.expiresAt === change.expiresAt) return message
      return { ...message, expiresAt: change.expiresAt }
    },
  }
}
