// Keeps the list of chats in step with the service. The list may change while it loads: what this page changed
// meanwhile wins over what was read before.
import { FOR_PEOPLE } from '../../../lib/refusals.ts'
import { inBackground, type Matter } from '../../../lib/work/matter.ts'
import { createRun } from '../../../lib/work/runs.ts'
import { withRequestDeadline } from '../../../service/deadlines.ts'
import type { ConversationList, ConversationPreview } from '../../backend/conversationList.ts'
import type { LocalCache } from '../../cache/index.ts'
import type { Conversation, Message } from '../../types.ts'
import { previewOf, sortConversations, type Chats } from '../chats.ts'
import type { Holds } from '../holds.ts'
import { isPending } from '../windows/merge.ts'

const PATIENCE_MS = 12_000
/** A burst of events costs one load. */
const COALESCE_MS = 120
const RECOUNTS = 10

export type ListRefresh = ReturnType<typeof createListRefresh>

export function createListRefresh({
  chats,
  holds,
  matter,
  list,
  cache,
  retentionChanged,
  autoDeletes,
  now,
}: {
  chats: Chats
  holds: Holds
  matter: Matter
  list: ConversationList
  cache: () => LocalCache | null
  retentionChanged: (conversation: Conversation) => void
  /** Told of a chat with auto-delete, as long as there is one: then the exact time matters. */
  autoDeletes: (conversationId: string) => void
  now: () => number
}) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let heldUntil = 0

  const run = createRun(async () => {
    chats.set({ error: null })
    try {
      await loadList()
    } catch (error) {
      chats.set({ error: sentenceOf(error) }) // what has come stays
    }
    chats.set({ loading: false })
  })
  /** However slow the line is, nobody waits for the whole list longer than this. */
  const patiently = (load: Promise<void>) => withRequestDeadline(() => load, PATIENCE_MS).catch(() => {})

  async function loadList() {
    const before = rowsById(chats)
    const counting = countsAreCurrent()
    const counts = list.loadUnreadConversationCounts()
    inBackground(counts)
    const parts: Promise<void>[] = []
    let timed: Conversation | undefined
    const isStaying = ({ id }: Conversation) => !holds.left.has(id)

    /** Puts loaded rows into the list, beside whatever else stands there by now. */
    function put(rows: Conversation[], unread: ReadonlyMap<string, number>) {
      const current = rowsById(chats)
      for (const row of rows.filter(isStaying)) {
        const local = counting(row.id) ? undefined : current.get(row.id)
        current.set(row.id, { ...row, unreadCount: local ? local.unreadCount : (unread.get(row.id) ?? 0) })
      }
      chats.setList(sortConversations([...current.values()]))
    }

    async function take(loaded: Conversation[]) {
      for (const row of loaded) {
        const local = before.get(row.id)
        if (local && local.retentionChangedAt !== row.retentionChangedAt) retentionChanged(row)
      }
      if (!timed) {
        timed = loaded.find(({ retentionMinutes }) => retentionMinutes)
        if (timed) autoDeletes(timed.id)
      }
      const unread = await matter.still(counts)
      // New chats show now and their previews a moment later.
      const known = rowsById(chats)
      const isNew = ({ id }: Conversation) => !known.has(id)
      if (loaded.some(isNew)) put(loaded.filter(isNew), unread)
      if (loaded.length) chats.set({ loading: false })
      const seen = new Map([...rowsById(chats), ...before])

      const previews = await matter.still(
        list.loadEncryptedConversationPreviews(loaded.map(({ id }) => id)).catch(() => null),
      )
      const current = rowsById(chats)
      const rows = loaded.map((row) => {
        const local = current.get(row.id)
        const changed = !previews || local !== seen.get(row.id)
        const last = chats
          .window(row.id)
          .findLast((message) => isPending(message) || holds.live.has(message.id))
        const preview = previews?.get(row.id)
        return { ...row, ...newestPreview({ loaded: row, current: local, changed, last, preview }) }
      })
      put(rows, unread)
    }

    const found = await matter.still(
      list.loadEncryptedConversations((part) => {
        if (!matter.current) return
        const taken = take(part)
        inBackground(taken) // its failure counts once the others have come
        parts.push(taken)
      }),
    )
    await Promise.all(parts)
    const listed = new Set(found.map(({ id }) => id))
    // Chats that this page made while the list was on its way, or put back because one couldn't leave them, stay.
    chats.setList(chats.get().conversations.filter(({ id }) => listed.has(id) || !before.has(id)))
    // Until the service has let one go, the chat may come back, and with it what was never sent.
    const isKept = (id: string) => !holds.left.has(id) || holds.left.isEndless(id)
    const live = new Set([...[...listed].filter(isKept), ...chats.get().conversations.map(({ id }) => id)])
    inBackground(cache()?.reconcileRooms([...live]) ?? Promise.resolve())
    inBackground(recount(found.map(({ id }) => id).filter((id) => !counting(id))))
  }

  /** Tells for each chat whether its unread count was left alone since now. */
  function countsAreCurrent() {
    const revisions = holds.unreadRevisions()
    return (id: string) => holds.unreadRevision(id) === (revisions.get(id) ?? 0)
  }

  /** A chat in which something arrived or was read during its count is counted again, by itself. */
  async function recount(uncertain: string[]) {
    for (let attempt = 1; uncertain.length && attempt <= RECOUNTS; attempt += 1) {
      await matter.still(new Promise((resolve) => setTimeout(resolve, attempt * COALESCE_MS)))
      const counting = countsAreCurrent()
      const unread = await matter.still(list.loadUnreadConversationCounts())
      for (const id of uncertain.filter(counting)) {
        chats.changeConversation(id, { unreadCount: unread.get(id) ?? 0 })
      }
      uncertain = uncertain.filter((id) => !counting(id))
    }
  }

  return {
    refresh: () => patiently(run.join()),
    /** After a change at the service: a load that began before it would undo the change here. */
    refreshAfterChange: () => patiently(run.fresh()),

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

const rowsById = (chats: Chats) => new Map(chats.get().conversations.map((row) => [row.id, row]))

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
  /** What the row says may be newer than the preview, or there is no preview to be had. */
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
  const isGreeting = !lastMessageKind && !loaded.keyMissing && !current?.keyMissing
  return changed || isGreeting ? shown : {}
}

/** What the service says to people is marked as such. */
function sentenceOf(error: unknown): string {
  const { hint, message } = error as { hint?: string; message: string }
  return hint === FOR_PEOPLE ? message : 'Не удалось загрузить чаты'
}
