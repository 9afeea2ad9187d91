// Keeps the list of chats in step with the service. The list may change while it loads: what this page changed
// meanwhile wins over what was read before.
import {
  KEY_MISSING_PREVIEW,
  type ConversationList,
  type ConversationPreview,
} from '../../backend/conversationList.ts'
import type { LocalCache } from '../../cache/index.ts'
import type { Conversation, Message } from '../../types.ts'
import { withRequestDeadline } from '../../backend/deadline.ts'
import { previewOf, sortConversations, type Chats } from '../chats.ts'
import type { Holds } from '../holds.ts'
import { inBackground, type Matter } from '../matter.ts'
import { createRun } from '../runs.ts'
import { isPending } from '../windows/merge.ts'

const DEADLINE_MS = 12_000
/** A burst of events costs one load. */
const COALESCE_MS = 120

export type ListRefresh = ReturnType<typeof createListRefresh>

export function createListRefresh({
  chats,
  holds,
  matter,
  list,
  cache,
  retentionChanged,
  now,
}: {
  chats: Chats
  holds: Holds
  matter: Matter
  list: ConversationList
  cache: () => LocalCache | null
  retentionChanged: (conversation: Conversation) => void
  now: () => number
}) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let heldUntil = 0

  const run = createRun(async () => {
    let abandoned = false
    const load = loadList(matter.and(() => !abandoned))
    try {
      await withRequestDeadline(() => load, DEADLINE_MS, 'list_refresh_timeout')
    } catch {
      abandoned = true // too late: the next refresh brings it
    }
    chats.set({ loading: false })
  })

  async function loadList(matter: Matter) {
    chats.set({ error: null })
    try {
      const before = chats.get().conversations
      const unreadBefore = new Map(before.map(({ id }) => [id, holds.unreadRevision(id)]))
      const keepsUnread = (id: string) => holds.unreadRevision(id) !== (unreadBefore.get(id) ?? 0)
      const [loaded, unread] = await matter.still(
        Promise.all([list.loadEncryptedConversations(), list.loadUnreadConversationCounts()]),
      )
      // Chats that this page made while the list was on its way: the next load knows them.
      const known = new Set([...before, ...loaded].map(({ id }) => id))
      const newcomers = () => chats.get().conversations.filter(({ id }) => !known.has(id))

      const live = [...loaded, ...newcomers()].map(({ id }) => id)
      inBackground(cache()?.reconcileRooms(live) ?? Promise.resolve())
      for (const row of loaded) {
        const local = before.find(({ id }) => id === row.id)
        if (local && local.retentionChangedAt !== row.retentionChangedAt) retentionChanged(row)
      }

      const withCounts = loaded.map((row) => {
        const current = chats.conversation(row.id)
        const count = current && keepsUnread(row.id) ? current.unreadCount : (unread.get(row.id) ?? 0)
        return { ...row, unreadCount: count }
      })
      // A cold start shows its chats now and their previews a moment later.
      if (!before.length) chats.setList(sortConversations([...withCounts, ...newcomers()]))
      chats.set({ loading: false })

      const previews = await matter.still(
        list.loadEncryptedConversationPreviews(loaded.map(({ id }) => id)).catch(() => null),
      )
      const rowsBefore = new Map(before.map((row) => [row.id, row]))
      const rows = withCounts.map((row) => {
        const current = chats.conversation(row.id)
        const changed = current !== rowsBefore.get(row.id)
        const last = chats
          .window(row.id)
          .findLast((message) => isPending(message) || holds.live.has(message.id))
        return {
          ...row,
          ...newestPreview({ loaded: row, current, changed, last, preview: previews?.get(row.id) }),
          unreadCount: current && keepsUnread(row.id) ? current.unreadCount : row.unreadCount,
        }
      })
      chats.setList(sortConversations([...rows, ...newcomers()]))
    } catch (error) {
      if (!matter.current) return
      chats.set({ error: sentenceOf(error) })
    }
  }

  return {
    refresh: run.join,
    /** After a change at the service: a load that began before it would undo the change here. */
    refreshAfterChange: run.fresh,

    scheduleConversationListRefresh() {
      timer ??= setTimeout(
        () => {
          timer = undefined
          if (matter.current) inBackground(run.fresh())
        },
        Math.max(COALESCE_MS, heldUntil - now()),
      )
    },
    /** Lets a burst of events pass before the next scheduled load. */
    hold(ms: number) {
      heldUntil = now() + ms
    },
    stop: () => clearTimeout(timer),
  }
}

/** The newest of what the service, the chat's window and its row know. */
function newestPreview({
  loaded,
  current,
  changed,
  last,
  preview,
}: {
  loaded: Conversation
  current: Conversation | undefined
  /** The row was changed while the list was loading. */
  changed: boolean
  /** The newest message that the service may not have counted yet. */
  last: Message | undefined
  preview: ConversationPreview | undefined
}): Partial<Conversation> {
  const { lastMessage, lastMessageKind, lastMessageExpiresAt, updatedAt } = current ?? loaded
  const shown = { lastMessage, lastMessageKind, lastMessageExpiresAt, updatedAt }
  const newest = last && last.createdAt >= (preview?.createdAt ?? '') ? last : preview
  if (newest) return changed && updatedAt > newest.createdAt ? shown : previewOf(newest)
  // An empty chat keeps a greeting, but no words of a message that is gone, and no news of a key that came.
  const isGreeting =
    !lastMessageKind && loaded.lastMessage !== KEY_MISSING_PREVIEW && lastMessage !== KEY_MISSING_PREVIEW
  return changed || isGreeting ? shown : {}
}

/** Only finished sentences are for people; codes and a browser's own words aren't. */
function sentenceOf(error: unknown): string {
  const message = error instanceof Error ? error.message : ''
  return /[а-яё]/i.test(message) ? message : 'Не удалось загрузить чаты'
}
