// Opens a chat at its newest messages and keeps that window in step with the service.
import { inBackground } from '../../../lib/work/matter.ts'
import { createRun, type Run } from '../../../lib/work/runs.ts'
import type { MessageLoading } from '../../backend/messages.ts'
import type { LocalCache } from '../../cache/index.ts'
import type { Message } from '../../types.ts'
import { previewOf, type Chats } from '../chats.ts'
import type { Holds } from '../holds.ts'
import { isPending, mergeCopy, mergeFetchedMessages } from './merge.ts'
import type { MessageStates } from './states.ts'

const PAGE = 120
const DEADLINE_MS = 12_000
const RETRY_MS = 500

type Reach = {
  /** Up to this time of the service the window has no gap. Beyond it, messages may be missing. */
  until: string
  /** The feed has told of everything since. */
  isLive: boolean
}

export type CurrentWindows = ReturnType<typeof createCurrentWindows>

export function createCurrentWindows({
  chats,
  holds,
  messages,
  states,
  cache,
  now,
}: {
  chats: Chats
  holds: Holds
  messages: MessageLoading
  states: MessageStates
  cache: () => LocalCache | null
  now: () => number
}) {
  const reaches = new Map<string, Reach>()
  const runs = new Map<string, Run>()

  function runOf(conversationId: string): Run {
    let run = runs.get(conversationId)
    if (!run) {
      run = createRun(() => refresh(conversationId).catch(() => {})) // the window keeps what it had
      runs.set(conversationId, run)
    }
    return run
  }

  async function loadNewest(conversationId: string) {
    const load = () =>
      messages.loadEncryptedMessages(conversationId, {
        limit: PAGE,
        deadlineMs: DEADLINE_MS,
        lateMessage: 'Обновление чата заняло слишком много времени',
      })
    const matter = chats.matterOf(conversationId)
    try {
      return await matter.still(load())
    } catch {
      await matter.still(new Promise((resolve) => setTimeout(resolve, RETRY_MS)))
      return matter.still(load())
    }
  }

  async function refresh(conversationId: string) {
    const before = new Set(chats.window(conversationId))
    const fetched = await loadNewest(conversationId)
    const window = chats.window(conversationId)
    if (chats.history(conversationId).hasLater) {
      updateCopies(conversationId, fetched)
    } else {
      const isFull = fetched.length === PAGE
      const oldest = isFull ? fetched[0].createdAt : ''
      const joins = (reaches.get(conversationId)?.until ?? '') >= oldest
      const merged = mergeFetchedMessages({
        fetched,
        window,
        holds,
        now: now(),
        // What changed while the page was on its way is newer than the page.
        keeps: (message) => (message.createdAt < oldest ? joins : !before.has(message)),
      })
      forgetMissing(window, merged, oldest)
      chats.setWindow(conversationId, merged)
      const hasEarlier = isFull && (!joins || chats.history(conversationId).hasEarlier)
      chats.setHistory(conversationId, { ready: true, hasEarlier, hasLater: false })
      reaches.set(conversationId, { until: fetched.at(-1)?.createdAt ?? '', isLive: true })
      showInList(conversationId)
    }
    inBackground(states.refreshDeliveryStates(conversationId))
    inBackground(states.reloadMessageReactions(conversationId, fetched))
  }

  /** The window stands further up in the history: only what it shows is brought up to date. */
  function updateCopies(conversationId: string, fetched: readonly Message[]) {
    const pages = new Map(fetched.map((message) => [message.id, message]))
    const update = (copy: Message) => {
      const loaded = pages.get(copy.id)
      return loaded && !isPending(copy) ? mergeCopy(loaded, copy, holds) : copy
    }
    chats.setWindow(conversationId, chats.window(conversationId).map(update))
    inBackground(cache()?.persist([], { [conversationId]: fetched }) ?? Promise.resolve())
  }

  /** Messages within the page's reach that the service no longer has. */
  function forgetMissing(window: readonly Message[], merged: readonly Message[], oldest: string) {
    const left = new Set(merged.map(({ id }) => id))
    const gone = window.filter((message) => !left.has(message.id) && message.createdAt >= oldest)
    for (const { id, attachment } of gone)
      inBackground(cache()?.removeMessage(id, attachment) ?? Promise.resolve())
  }

  function showInList(conversationId: string) {
    const row = chats.conversation(conversationId)
    const last = chats.newest(conversationId)
    if (!row) return
    if (last ? last.createdAt >= row.updatedAt : row.lastMessageKind) {
      chats.changeConversation(conversationId, previewOf(last))
    }
  }

  async function showRemembered(conversationId: string) {
    const local = cache()
    if (!local) return
    const page = await chats.matterOf(conversationId).still(local.page(conversationId).catch(() => []))
    if (!page.length || chats.history(conversationId).ready) return
    const window = chats.window(conversationId)
    const shown = new Set(window.map(({ id }) => id))
    const remembered = page.filter(({ id }) => !shown.has(id) && !holds.deleted.has(id))
    chats.setWindow(conversationId, [...remembered, ...window])
    chats.setHistory(conversationId, { ready: true })
  }

  return {
    showRemembered,

    /** Shows what this computer remembers at once, and the service's answer when it is there. */
    async ensureConversationMessages(conversationId: string) {
      if (chats.history(conversationId).hasLater) {
        chats.setWindow(conversationId, chats.window(conversationId).filter(isPending))
        chats.setHistory(conversationId, { ready: false, hasEarlier: true, hasLater: false })
        reaches.delete(conversationId)
      }
      const { ready } = chats.history(conversationId)
      if (ready && reaches.get(conversationId)?.isLive) return
      if (!ready) await showRemembered(conversationId)
      await runOf(conversationId).join()
    },

    /** Sees everything that happened before the call. */
    refreshConversationMessages: (conversationId: string) => runOf(conversationId).fresh(),

    /** The feed told of a new message. */
    heard({ conversationId, createdAt }: Message) {
      const reach = reaches.get(conversationId)
      if (reach?.isLive && createdAt > reach.until) reach.until = createdAt
    },
    /** After a time without events: the windows may lack what came since. */
    distrust(ids: Iterable<string> = reaches.keys()) {
      for (const id of ids) {
        const reach = reaches.get(id)
        if (reach) reach.isLive = false
      }
    },
    /** The window was loaded piece by piece up to what was the newest message then. */
    async reachedEnd(conversationId: string, newest: Message) {
      reaches.set(conversationId, { until: newest.createdAt, isLive: false })
      await runOf(conversationId).fresh()
    },
    forget(conversationId: string) {
      reaches.delete(conversationId)
      runs.delete(conversationId)
    },
  }
}
