// Made-up people and what they write to each other.
import { emojiCategories } from '../../src/media/emoji/picker/emojiCategories.ts'
import type { Conversation, Message, MessengerState } from '../../src/messaging/index.ts'

/**
 * Builds a complete messenger state from a handful of names and words. `madeUpState` makes the
 * conversations and has `chatter` fill each of them; `withEmoji` can then turn one chat's messages
 * into an emoji-heavy copy. Texts, senders and replies come from a seeded generator and so repeat
 * from run to run, while the times are counted back from now.
 */
export const ME = 'anna'

const words =
  'вечером приедем на дачу и сразу поставим чай а потом пойдём к озеру где тихо и вода как стекло захвати пожалуйста тёплый свитер карту и фонарик'.split(
    ' ',
  )

/** The same each time, so that figures of two runs can be compared. */
function random(seed: number) {
  let state = seed
  return (below: number) => {
    // `| 0` and `Math.imul` hold the state to 32 bits; plain arithmetic would outgrow exact
    // integers and change the sequence.
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    // `>>> 0` makes the number unsigned, so the result runs from 0 to `below - 1` and can serve as
    // an index.
    return ((mixed ^ (mixed >>> 14)) >>> 0) % below
  }
}

function chatter(conversationId: string, count: number, people = [ME, conversationId]): Message[] {
  // Chats with equally long ids and equal counts share a sequence: `chat0` with 600 messages
  // starts from 605. Each draw moves the generator on, so one more or one fewer changes everything
  // after it.
  const next = random(conversationId.length + count)
  const start = Date.now() - count * 7 * 60_000
  let senderId = people[0]
  return Array.from({ length: count }, (_, index) => {
    // A draw in one of three cases, which may pick the same person again, so messages come in
    // runs.
    if (next(3) === 0) senderId = people[next(people.length)]
    // About four in five messages have 1 to 14 words, the rest up to 60. There is at least one
    // word, so `text[0]` below exists.
    const length = 1 + next(next(5) ? 14 : 60)
    const text = Array.from({ length }, () => words[next(words.length)]).join(' ')
    // A reply points 1 to 5 messages back. Since it needs an index above 5, its target is in the
    // chat: message 6 reaches back to 1 at the furthest.
    return {
      id: `${conversationId}-${index}`,
      conversationId,
      senderId,
      plaintext: text[0].toUpperCase() + text.slice(1),
      kind: 'text',
      createdAt: new Date(start + index * 7 * 60_000).toISOString(),
      status: 'read',
      reactions: next(12) ? [] : [{ emoji: '👍', userIds: [ME] }],
      replyToId: index > 5 && !next(15) ? `${conversationId}-${index - 1 - next(5)}` : undefined,
    }
  })
}

export function withEmoji(messages: readonly Message[]): Message[] {
  const emojis = emojiCategories.flatMap((category) => category.emojis)
  // Steps through the list by sevens and wraps around at its end: message 3 gets emojis 21 and 28
  // if there are that many.
  const emojiAt = (index: number) => emojis[(index * 7) % emojis.length]
  return messages.map((message, index) =>
    index % 5
      ? {
          ...message,
          reactions: [
            { emoji: emojiAt(index), userIds: [ME] },
            { emoji: emojiAt(index + 1), userIds: [ME, message.conversationId] },
          ],
        }
      : { ...message, plaintext: emojiAt(index) },
  )
}

export function madeUpState(chats: number, messages: number): MessengerState {
  const names = ['Марина Ветрова', 'Лена Соколова', 'Артём Гусев', 'Павел Орлов', 'Ирина Мельник']
  const conversations = Array.from({ length: chats }, (_, index): Conversation => {
    const id = `chat${index}`
    // Past the fifth chat the names repeat with the index added: chat 7 is `Артём Гусев 7`.
    const title = index < names.length ? names[index] : `${names[index % names.length]} ${index}`
    return {
      id,
      type: 'direct',
      title,
      avatar: title.slice(0, 2).toUpperCase(),
      memberCount: 2,
      unreadCount: 0,
      updatedAt: new Date(Date.now() - index * 60_000).toISOString(),
      lastMessage: 'Вечером приедем на дачу',
      members: [ME, id].map((member) => ({ id: member, handle: member, displayName: title })),
    }
  })
  // `messages` and `history` are both keyed by these ids, so each conversation has an entry in
  // both.
  const ids = conversations.map(({ id }) => id)
  return {
    actorId: ME,
    conversations,
    messages: Object.fromEntries(ids.map((id) => [id, chatter(id, messages)])),
    contacts: [],
    loading: false,
    error: null,
    history: Object.fromEntries(ids.map((id) => [id, { ready: true, hasEarlier: false, hasLater: false }])),
  }
}
