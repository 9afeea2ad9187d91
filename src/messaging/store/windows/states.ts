// What becomes of a message after it was sent: who received and read it, and what people answer with a sign.
import type { MessageLoading } from '../../backend/messages.ts'
import type { Message, MessageReaction, MessageStatus } from '../../types.ts'
import type { Chats } from '../chats.ts'
import { LIVE_MS, type Holds } from '../holds.ts'
import { isPending, mergeMessageStatus } from './merge.ts'

const DEADLINE_MS = 4000
/** As many as the service answers at once. */
const OWN_MESSAGES = 200

export type MessageStates = ReturnType<typeof createMessageStates>

/** One reaction for each person and message. */
export function withReaction(
  reactions: readonly MessageReaction[] = [],
  userId: string,
  emoji: string | undefined,
): MessageReaction[] {
  const others = reactions
    .map((reaction) => ({ ...reaction, userIds: reaction.userIds.filter((id) => id !== userId) }))
    .filter(({ userIds }) => userIds.length > 0)
  if (!emoji) return others
  if (!others.some((reaction) => reaction.emoji === emoji)) return [...others, { emoji, userIds: [userId] }]
  return others.map((reaction) =>
    reaction.emoji === emoji ? { ...reaction, userIds: [...reaction.userIds, userId] } : reaction,
  )
}

export function createMessageStates({
  chats,
  holds,
  messages,
  loadReactions,
  userId,
}: {
  chats: Chats
  holds: Holds
  messages: MessageLoading
  loadReactions: (ids: readonly string[]) => Promise<ReadonlyMap<string, MessageReaction[]>>
  userId: string
}) {
  /** By message: while one scrolls, a page is asked for before the answer about the last one is there. */
  const newestLoad = new Map<string, symbol>()

  function setStatus(conversationId: string, id: string, status: MessageStatus) {
    chats.changeMessage(conversationId, id, (message) => ({
      ...message,
      status: mergeMessageStatus(message.status, status),
    }))
  }

  return {
    setStatus,

    /** Of the messages that were just loaded, or of all in the window. */
    async refreshDeliveryStates(conversationId: string, loaded = chats.window(conversationId)) {
      const open = loaded.filter(
        (message) => message.senderId === userId && message.status !== 'read' && !isPending(message),
      )
      // What was written last is looked at first.
      for (let end = open.length; end > 0; end -= OWN_MESSAGES) {
        const ids = open.slice(Math.max(0, end - OWN_MESSAGES), end).map(({ id }) => id)
        const found = await messages.loadOwnMessageDeliveryStates(ids, DEADLINE_MS)
        const update = (message: Message) => {
          const status = mergeMessageStatus(message.status, found.get(message.id) ?? message.status)
          return status === message.status ? message : { ...message, status }
        }
        chats.setWindow(conversationId, chats.window(conversationId).map(update))
      }
    },

    async reloadMessageReactions(conversationId: string, loaded: readonly Message[]) {
      if (!loaded.length) return
      const mine = Symbol(conversationId)
      const ids = loaded.map(({ id }) => id)
      for (const id of ids) newestLoad.set(id, mine)
      try {
        const found = await loadReactions(ids)
        const update = (message: Message) => {
          const reactions = newestLoad.get(message.id) === mine && found.get(message.id)
          return reactions && !holds.reactions.has(message.id) ? { ...message, reactions } : message
        }
        chats.setWindow(conversationId, chats.window(conversationId).map(update))
      } finally {
        for (const id of ids) if (newestLoad.get(id) === mine) newestLoad.delete(id)
      }
    },

    applyReactionChange(messageId: string, personId: string, emoji: string | undefined) {
      const conversationId = chats.holding(messageId)
      if (!conversationId) return
      holds.reactions.add(messageId, LIVE_MS)
      chats.changeMessage(conversationId, messageId, (message) => ({
        ...message,
        reactions: withReaction(message.reactions, personId, emoji),
      }))
    },

    applyReceipt(messageId: string, status: 'delivered' | 'read') {
      const conversationId = chats.holding(messageId)
      if (conversationId) setStatus(conversationId, messageId, status)
    },
  }
}
