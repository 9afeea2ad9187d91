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
  return {
    async toggleReaction(conversationId: string, messageId: string, emoji: string) {
      const message = chats.message(conversationId, messageId)
      if (!message) throw new Error('Сообщение не найдено')
      const own = message.reactions?.find(({ userIds }) => userIds.includes(userId))?.emoji
      const next = own === emoji ? undefined : emoji
      states.applyReactionChange(messageId, userId, next)
      try {
        await writes.setEncryptedMessageReaction({ messageId, userId, emoji: next })
      } catch (error) {
        states.applyReactionChange(messageId, userId, own)
        throw error
      }
    },
  }
}
