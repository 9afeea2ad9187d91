// The state that screens read, and the only way to write it. A write replaces just what changed; after the
// account was changed it does nothing, so a late answer never reaches the next person's screen.
import type { StoreApi } from 'zustand/vanilla'

import type { Matter } from '../../lib/work/matter.ts'
import { EMPTY_PREVIEW } from '../backend/conversationList.ts'
import { varietyOf } from '../kinds/index.ts'
import { agentPreview } from '../payloads/agent.ts'
import type {
  Conversation,
  ConversationHistoryState,
  Message,
  MessageVariety,
  MessengerState,
} from '../types.ts'
import { keepSame } from './same.ts'
import { byTime, isPending } from './windows/merge.ts'

export type Chats = ReturnType<typeof createChats>

const NO_MESSAGES: readonly Message[] = []
const NOT_LOADED: ConversationHistoryState = { ready: false, hasEarlier: true, hasLater: false }

export function previewText({ agent, plaintext }: Pick<Message, 'agent' | 'plaintext'>): string {
  return agent ? agentPreview(agent, plaintext) : plaintext
}

export function sortConversations(list: readonly Conversation[]): Conversation[] {
  return list.toSorted((a, b) => {
    if (a.updatedAt !== b.updatedAt) return a.updatedAt < b.updatedAt ? 1 : -1
    return a.id < b.id ? -1 : 1
  })
}

/** When something goes in a chat with auto-delete. */
export const expiryAfter = (time: string, minutes: number | undefined): string | undefined =>
  minutes ? new Date(Date.parse(time) + minutes * 60_000).toISOString() : undefined

type Previewed = Pick<Message, 'agent' | 'attachment' | 'plaintext' | 'createdAt' | 'expiresAt'> & {
  kind: MessageVariety
}

/** What a chat's row takes over from its newest message. */
export function previewOf(message: Previewed | undefined): Partial<Conversation> {
  if (!message)
    return { lastMessage: EMPTY_PREVIEW, lastMessageKind: undefined, lastMessageExpiresAt: undefined }
  return {
    keyMissing: undefined,
    lastMessage: previewText(message),
    lastMessageKind: message.attachment ? varietyOf(message) : message.kind,
    lastMessageExpiresAt: message.expiresAt,
    updatedAt: message.createdAt,
  }
}

export function createChats({
  store,
  matter,
  now = Date.now,
}: {
  store: StoreApi<MessengerState>
  matter: Matter
  now?: () => number
}) {
  const epochs = new Map<string, number>()
  const get = () => store.getState()
  const window = (conversationId: string) => get().messages[conversationId] ?? NO_MESSAGES

  const sent = (conversationId: string) => window(conversationId).filter((message) => !isPending(message))

  function set(change: Partial<MessengerState>) {
    if (matter.current) store.setState(change)
  }

  function setList(list: readonly Conversation[]) {
    const conversations = keepSame(get().conversations, list)
    if (conversations !== get().conversations) set({ conversations })
  }

  /** In whatever order the messages come. */
  function setWindow(conversationId: string, messages: readonly Message[]) {
    const kept = keepSame(window(conversationId), messages.toSorted(byTime))
    if (kept !== get().messages[conversationId])
      set({ messages: { ...get().messages, [conversationId]: kept } })
  }

  const history = (conversationId: string) => get().history[conversationId] ?? NOT_LOADED

  /** By its time: what still waits to be sent may stand below it. */
  const newest = (conversationId: string) =>
    window(conversationId).reduce<Message | undefined>(
      (last, message) => (last && last.createdAt > message.createdAt ? last : message),
      undefined,
    )

  function changeConversation(id: string, change: Partial<Conversation>) {
    setList(
      sortConversations(get().conversations.map((row) => (row.id === id ? { ...row, ...change } : row))),
    )
  }

  const conversation = (id: string) => get().conversations.find((row) => row.id === id)

  return {
    get,
    set,
    setList,
    window,
    /** Those of the window that the service has taken. */
    sent,
    setWindow,
    /** Beyond the ends of what was loaded, a message would hide everything that lies between. */
    hasPlaceFor({ conversationId, createdAt }: Message): boolean {
      const { hasEarlier, hasLater } = history(conversationId)
      const others = sent(conversationId)
      if (!others.length) return conversationId in get().messages
      return (
        (createdAt >= others[0].createdAt || !hasEarlier) &&
        (createdAt <= others[others.length - 1].createdAt || !hasLater)
      )
    },
    history,
    newest,
    conversation,
    changeConversation,

    /** The time for a change made now: later than all that is known of the chat, even by a slow clock. */
    timeNow(id: string): string {
      const known = [newest(id)?.createdAt, conversation(id)?.updatedAt]
      const times = known.map((time) => Date.parse(time ?? '') || 0)
      return new Date(Math.max(now(), ...times.map((time) => time + 1))).toISOString()
    },

    /** The chat's row follows the newest message of its window, if the window reaches that far. */
    showNewest(conversationId: string) {
      if (history(conversationId).hasLater) return
      changeConversation(conversationId, previewOf(newest(conversationId)))
    },

    message: (conversationId: string, id: string) =>
      window(conversationId).find((message) => message.id === id),

    changeMessage(conversationId: string, id: string, change: (message: Message) => Message) {
      const { hasLater } = history(conversationId)
      const changed = window(conversationId).flatMap((message) => {
        if (message.id !== id) return message
        const next = change(message)
        // Once sent it stands at the chat's end, and a window further up doesn't reach there.
        return hasLater && isPending(message) && !isPending(next) ? [] : next
      })
      setWindow(conversationId, changed)
    },

    /** The chat in whose window a message stands. */
    holding: (messageId: string) =>
      Object.keys(get().messages).find((id) => window(id).some((message) => message.id === messageId)),

    setHistory(conversationId: string, change: Partial<ConversationHistoryState>) {
      const before = history(conversationId)
      const next = { ...before, ...change }
      const changed =
        next.ready !== before.ready ||
        next.hasEarlier !== before.hasEarlier ||
        next.hasLater !== before.hasLater
      if (changed) set({ history: { ...get().history, [conversationId]: next } })
    },

    /** Takes windows out of memory, their marks included: the next look loads them again. */
    dropWindows(ids: Iterable<string>) {
      const dropped = new Set(ids)
      const rest = <T>(all: Readonly<Record<string, T>>) =>
        Object.fromEntries(Object.entries(all).filter(([id]) => !dropped.has(id)))
      set({ messages: rest(get().messages), history: rest(get().history) })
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
