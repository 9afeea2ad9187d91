import { expect, test } from 'vitest'
import { createStore } from 'zustand/vanilla'

import { createMatter } from '../../lib/work/matter.ts'
import { signedOutState } from '../signedOut.ts'
import type { Conversation, Message, MessengerState } from '../types.ts'
import { createChats } from './chats.ts'
import { createHolds } from './holds.ts'
import { createIncoming } from './incoming.ts'

const message = (id: number, fields: Partial<Message> = {}) =>
  ({
    id: `${id}`,
    conversationId: 'chat',
    senderId: 'anna',
    plaintext: `${id}`,
    createdAt: `${id}`,
    ...fields,
  }) as Message

test.each([
  [
    'two that were opened in the wrong order',
    [message(2), message(1)],
    { words: '2', unread: 2, notices: 2 },
  ],
  ['one that comes twice', [message(1), message(1)], { words: '1', unread: 1, notices: 1 }],
  [
    "one's own, from another computer",
    [message(1, { senderId: 'me' })],
    { words: '1', unread: 0, notices: 0 },
  ],
  ['one that was deleted meanwhile', [message(9)], { words: 'before', unread: 0, notices: 0 }],
])('%s', (_, arriving, expected) => {
  for (const isOpen of [false, true]) {
    const row = { id: 'chat', lastMessage: 'before', updatedAt: '0', unreadCount: 0, members: [] }
    const conversations = [row as unknown as Conversation]
    const messages: MessengerState['messages'] = isOpen ? { chat: [] } : {}
    const store = createStore<MessengerState>(() => ({ ...signedOutState, conversations, messages }))
    const chats = createChats({ store, matter: createMatter(() => true) })
    const holds = createHolds(Date.now)
    const notices: unknown[] = []
    const incoming = createIncoming({
      chats,
      holds,
      current: { heard: () => {} },
      notices: { messageArrived: async (notice: unknown) => void notices.push(notice) },
      cache: () => null,
      userId: 'me',
      now: Date.now,
    } as never)
    holds.deleted.add('9', 1000)
    arriving.forEach(incoming.messageArrived)
    const { lastMessage, unreadCount } = chats.conversation('chat')!
    expect({ words: lastMessage, unread: unreadCount, notices: notices.length }).toEqual(expected)
  }
})
