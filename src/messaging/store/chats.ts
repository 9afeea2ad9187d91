// The state that screens read, and the only way to write it. A write replaces just what changed; after the
// account was changed it does nothing, so a late answer never reaches the next person's screen.
import type { StoreApi } from 'zustand/vanilla'

import { EMPTY_PREVIEW } from '../backend/conversationList.ts'
import type { Conversation, ConversationHistoryState, Message, MessengerState } from '../types.ts'
import type { Matter } from './matter.ts'
import { keepSame } from './same.ts'

export type Chats = ReturnType<typeof createChats>

const NO_MESSAGES: readonly Message[] = []
const NOT_LOADED: ConversationHistoryState = { ready: false, hasEarlier: true, hasLater: false }

export function previewText({ agent, plaintext }: Pick<Message, 'agent' | 'plaintext'>): string {
  return agent ? `${agent.name}: ${plaintext}` : plaintext
}

export function sortConversations(list: readonly Conversation[]): Conversation[] {
  return list.toSorted((a, b) => {
    if (a.updatedAt !== b.updatedAt) return a.updatedAt < b.updatedAt ? 1 : -1
    return a.id < b.id ? -1 : 1
  })
}

/** What a chat's row takes over from its newest message. */
export function previewOf(
  message: Pick<Message, 'agent' | 'plaintext' | 'kind' | 'createdAt' | 'expiresAt'> | undefined,
): Partial<Conversation> {
  if (!message)
    return { lastMessage: EMPTY_PREVIEW, lastMessageKind: undefined, lastMessageExpiresAt: undefined }
  return {
    lastMessage: previewText(message),
    lastMessageKind: message.kind,
    lastMessageExpiresAt: message.expiresAt,
    updatedAt: message.createdAt,
  }
}

export function createChats({ store, matter }: { store: StoreApi<MessengerState>; matter: Matter }) {
  const epochs = new Map<string, number>()
  const get = () => store.getState()
  const window = (conversationId: string) => get().messages[conversationId] ?? NO_MESSAGES

  function set(change: Partial<MessengerState>) {
    if (matter.current) store.setState(change)
  }

  function setList(list: readonly Conversation[]) {
    const conversations = keepSame(get().conversations, list)
    if (conversations !== get().conversations) set({ conversations })
  }

  function setWindow(conversationId: string, messages: readonly Message[]) {
    const kept = keepSame(window(conversationId), messages)
    if (kept !== get().messages[conversationId])
      set({ messages: { ...get().messages, [conversationId]: kept } })
  }

  return {
    get,
    set,
    setList,
    window,
    setWindow,

    conversation: (id: string) => get().conversations.find((row) => row.id === id),

    changeConversation(id: string, change: Partial<Conversation>) {
      setList(
        sortConversations(get().conversations.map((row) => (row.id === id ? { ...row, ...change } : row))),
      )
    },

    /** By its time: what still waits to be sent may stand below it. */
    newest: (conversationId: string): Message | undefined =>
      window(conversationId).reduce<Message | undefined>(
        (newest, message) => (newest && newest.createdAt > message.createdAt ? newest : message),
        undefined,
      ),

    message: (conversationId: string, id: string) =>
      window(conversationId).find((message) => message.id === id),

    changeMessage(conversationId: string, id: string, change: (message: Message) => Message) {
      setWindow(
        conversationId,
        window(conversationId).map((message) => (message.id === id ? change(message) : message)),
      )
    },

    /** The chat in whose window a message stands. */
    holding: (messageId: string) =>
      Object.keys(get().messages).find((id) => window(id).some((message) => message.id === messageId)),

    history: (conversationId: string) => get().history[conversationId] ?? NOT_LOADED,

    setHistory(conversationId: string, change: Partial<ConversationHistoryState>) {
      const { history } = get()
      const before = history[conversationId] ?? NOT_LOADED
      const next = { ...before, ...change }
      const changed =
        next.ready !== before.ready ||
        next.hasEarlier !== before.hasEarlier ||
        next.hasLater !== before.hasLater
      if (changed) set({ history: { ...history, [conversationId]: next } })
    },

    /** Takes windows out of memory, their marks included: the next look loads them again. */
    dropWindows(ids: Iterable<string>) {
      const messages = { ...get().messages }
      const history = { ...get().history }
      for (const id of ids) {
        delete messages[id]
        delete history[id]
      }
      set({ messages, history })
    },

    /** Work on a chat's messages that a clearing or leaving overtakes. */
    matterOf(conversationId: string, code?: string): Matter {
      const epoch = epochs.get(conversationId)
      return matter.and(() => epochs.get(conversationId) === epoch, code)
    },
    overtake(conversationId: string) {
      epochs.set(conversationId, (epochs.get(conversationId) ?? 0) + 1)
    },
  }
}
