import { inBackground } from '../../../lib/work/matter.ts'
import type { MessageWrites } from '../../backend/messageWrites.ts'
import type { Chats } from '../chats.ts'
import type { MessageStates } from '../windows/states.ts'

/** One sign for each person: the same again takes it back, another one takes its place. */
export function createReactions({
  chats,
  states,
  writes,
  userId,
}: {
  chats: Chats
  states: MessageStates
  writes: MessageWrites
  userId: string
}) {
  /** By message, what was chosen last. */
  const chosen = new Map<string, string | undefined>()
  const saving = new Map<string, Promise<void>>()

  /** One write at a time: two at once could arrive in the wrong order, and the first would stay. */
  async function save(conversationId: string, messageId: string, kept: string | undefined) {
    try {
      while (chosen.get(messageId) !== kept) {
        const emoji = chosen.get(messageId)
        await writes.setEncryptedMessageReaction({ messageId, userId, emoji })
        kept = emoji
      }
      inBackground(states.endWish(conversationId, messageId))
    } catch (error) {
      inBackground(states.endWish(conversationId, messageId, { kept }))
      throw error
    } finally {
      chosen.delete(messageId)
      saving.delete(messageId)
    }
  }

  return {
    async toggleReaction(conversationId: string, messageId: string, emoji: string) {
      const message = chats.message(conversationId, messageId)
      if (!message) throw new Error('Сообщение не найдено')
      const own = message.reactions?.find(({ userIds }) => userIds.includes(userId))?.emoji
      const next = own === emoji ? undefined : emoji
      chosen.set(messageId, next)
      states.wishReaction(messageId, next)
      const saved = saving.get(messageId) ?? save(conversationId, messageId, own)
      saving.set(messageId, saved)
      await saved
    },
  }
}
