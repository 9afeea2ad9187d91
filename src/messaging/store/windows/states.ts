// What becomes of a message after it was sent: who received and read it, and what people answer with a sign.
import type { MessageLoading } from '../../backend/messages.ts'
import type { Message, MessageReaction, MessageStatus } from '../../types.ts'
import type { Chats } from '../chats.ts'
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
  messages,
  loadReactions,
  userId,
}: {
  chats: Chats
  messages: MessageLoading
  loadReactions: (ids: readonly string[]) => Promise<ReadonlyMap<string, MessageReaction[]>>
  userId: string
}) {
  /** By message: while one scrolls, a page is asked for before the answer about the last one is there. */
  const newestLoad = new Map<string, symbol>()
  /** One's own signs on their way to the service: they stand over what it says meanwhile. */
  const wishes = new Map<string, string | undefined>()
  /** Messages on which this person seems to have changed something elsewhere during a wish. */
  const unclear = new Set<string>()

  function setStatus(conversationId: string, id: string, status: MessageStatus) {
    chats.changeMessage(conversationId, id, (message) => ({
      ...message,
      status: mergeMessageStatus(message.status, status),
    }))
  }

  function react(messageId: string, personId: string, emoji: string | undefined) {
    newestLoad.delete(messageId) // nobody knows whether an answer under way has seen this
    const conversationId = chats.holding(messageId)
    if (!conversationId) return
    chats.changeMessage(conversationId, messageId, (message) => ({
      ...message,
      reactions: withReaction(message.reactions, personId, emoji),
    }))
  }

  async function reloadMessageReactions(conversationId: string, loaded: readonly Message[]) {
    let ids = loaded.map(({ id }) => id)
    while (ids.length) {
      const mine = Symbol(conversationId)
      for (const id of ids) newestLoad.set(id, mine)
      try {
        const found = await loadReactions(ids)
        const update = (message: Message) => {
          const { id } = message
          const reactions = newestLoad.get(id) === mine && found.get(id)
          if (!reactions) return message
          return {
            ...message,
            reactions: wishes.has(id) ? withReaction(reactions, userId, wishes.get(id)) : reactions,
          }
        }
        chats.setWindow(conversationId, chats.window(conversationId).map(update))
        if (ids.some((id) => !found.has(id))) throw new Error('reactions_incomplete')
        ids = ids.filter((id) => !newestLoad.has(id)) // changed meanwhile
      } finally {
        for (const [id, load] of newestLoad) if (load === mine) newestLoad.delete(id)
      }
    }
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

    reloadMessageReactions,

    /** Shows one's own sign until the service has it. */
    wishReaction(messageId: string, emoji: string | undefined) {
      wishes.set(messageId, emoji)
      react(messageId, userId, emoji)
    },
    /** The service has it; or it refused or can't be heard, and `kept` is what it had before. */
    async endWish(conversationId: string, messageId: string, refused?: { kept: string | undefined }) {
      wishes.delete(messageId)
      if (refused) react(messageId, userId, refused.kept)
      const message = chats.message(conversationId, messageId)
      if ((unclear.delete(messageId) || refused) && message)
        await reloadMessageReactions(conversationId, [message])
    },

    applyReactionChange(messageId: string, personId: string, emoji: string | undefined) {
      if (personId !== userId || !wishes.has(messageId)) return react(messageId, personId, emoji)
      if (emoji === wishes.get(messageId)) unclear.delete(messageId)
      else unclear.add(messageId)
    },

    applyReceipt(messageId: string, status: 'delivered' | 'read') {
      const conversationId = chats.holding(messageId)
      if (conversationId) setStatus(conversationId, messageId, status)
    },
  }
}
