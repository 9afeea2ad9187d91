// Marks that keep an answer which was on its way from undoing something newer.
import { createRecentMap } from '../cache/recentMap.ts'
import type { Message } from '../types.ts'

const FIRST_PRUNE = 1000

export type Hold = ReturnType<typeof createHold>

/**
 * Ids that are held for a while; a time without end holds until it is replaced. `now` must be a clock that nobody
 * sets.
 */
export function createHold(now: () => number) {
  const until = new Map<string, number>()
  let pruneAt = FIRST_PRUNE

  function prune() {
    for (const [id, end] of until) if (end <= now()) until.delete(id)
    pruneAt = Math.max(FIRST_PRUNE, until.size * 2) // a cleared chat names thousands within seconds
  }

  return {
    add(id: string, ms: number) {
      if (until.size >= pruneAt) prune()
      until.set(id, now() + ms)
    },
    has: (id: string) => (until.get(id) ?? 0) > now(),
    isEndless: (id: string) => until.get(id) === Infinity,
    release: (id: string) => void until.delete(id),
  }
}

/** Long enough for a deleted message to be gone from every answer under way. */
export const DELETED_MS = 30_000
/** As long as a list under way may still name a chat that was left. */
export const LEFT_MS = 12_000
/** A live message or edit outlives page loads that began before it. */
export const LIVE_MS = 45_000

/** More are hardly edited within the time that a page takes. */
const EDITED = 200

export type Holds = ReturnType<typeof createHolds>

export function createHolds(now: () => number) {
  const unread = new Map<string, number>()
  return {
    deleted: createHold(now),
    live: createHold(now),
    /** Edits that are on their way, or that a page under way may not know yet. */
    edits: createHold(now),
    /** Edited messages as the feed told of them, for pages that bring one of them with its old words. */
    edited: createRecentMap<Message>(EDITED),
    /** Chats that were just deleted or left. */
    left: createHold(now),
    /** Rises with each change that this page makes to a chat's unread count. */
    unreadRevision: (conversationId: string) => unread.get(conversationId) ?? 0,
    unreadRevisions: () => new Map(unread),
    touchUnread(conversationId: string) {
      const revision = (unread.get(conversationId) ?? 0) + 1
      unread.set(conversationId, revision)
      return revision
    },
  }
}
