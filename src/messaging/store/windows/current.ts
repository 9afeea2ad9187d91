// Opens a chat at its newest messages and keeps that window in step with the service.
import { inBackground } from '../../../lib/work/matter.ts'
import { createRun, type Run } from '../../../lib/work/runs.ts'
import type { MessageLoading } from '../../backend/messages.ts'
import type { LocalCache } from '../../cache/index.ts'
import type { Message } from '../../types.ts'
import { previewOf, type Chats } from '../chats.ts'
import type { Holds } from '../holds.ts'
import type { Doubts } from './doubts.ts'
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
  doubts,
  messages,
  states,
  cache,
  cacheOpened,
  now,
}: {
  chats: Chats
  holds: Holds
  doubts: Doubts
  messages: MessageLoading
  states: MessageStates
  cache: () => LocalCache | null
  /** Right after a start it may still be opening. */
  cacheOpened: () => Promise<LocalCache | null>
  now: () => number
}) {
  const reaches = new Map<string, Reach>()
  const runs = new Map<string, Run>()
  /** How often the feed was away: a page that was asked for before its return says nothing about now. */
  let absences = 0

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
    chats.setWindow(conversationId, chats.window(conversationId)) // what comes in meanwhile needs a place
    const known = new Set(chats.sent(conversationId).map(({ id }) => id))
    const doubt = doubts.of(conversationId)
    const absence = absences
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
        // What came while the page was on its way is newer than the page.
        keeps: (message) => (message.createdAt < oldest ? joins : !known.has(message.id)),
      })
      chats.setWindow(conversationId, merged)
      const hasEarlier = isFull && (!joins || chats.history(conversationId).hasEarlier)
      chats.setHistory(conversationId, { ready: true, hasEarlier, hasLater: false })
      reaches.set(conversationId, { until: fetched.at(-1)?.createdAt ?? '', isLive: absence === absences })
      doubts.lower(
        conversationId,
        doubt,
        merged.some(({ createdAt }) => createdAt < oldest) ? fetched[0] : undefined,
      )
      showInList(conversationId)
    }
    inBackground(refreshStates(conversationId, fetched))
    inBackground(doubts.settle(conversationId))
  }

  async function refreshStates(conversationId: string, fetched: readonly Message[]) {
    try {
      await Promise.all([
        states.refreshDeliveryStates(conversationId),
        states.reloadMessageReactions(conversationId, fetched),
      ])
    } catch {
      lapse(conversationId) // the next look at the chat asks again
    }
  }

  function lapse(conversationId: string) {
    const reach = reaches.get(conversationId)
    if (reach) reach.isLive = false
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

  function showInList(conversationId: string) {
    const row = chats.conversation(conversationId)
    const last = chats.newest(conversationId)
    if (!row) return
    if (last ? last.createdAt >= row.updatedAt : row.lastMessageKind) {
      chats.changeConversation(conversationId, previewOf(last))
    }
  }

  async function showRemembered(conversationId: string) {
    const matter = chats.matterOf(conversationId)
    const local = await matter.still(cacheOpened())
    const page = (await matter.still(local?.page(conversationId).catch(() => []))) ?? []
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
        doubts.forget(conversationId)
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
    /** After a time without events: the windows may lack what came since, and show what has changed. */
    distrust(ids: Iterable<string> = Object.keys(chats.get().messages)) {
      absences += 1
      for (const id of ids) {
        lapse(id)
        doubts.raise(id)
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
      doubts.forget(conversationId)
    },
  }
}
