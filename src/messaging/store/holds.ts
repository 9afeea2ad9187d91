// Marks that keep an answer which was on its way from undoing something newer.

const PRUNE_AT = 1000

export type Hold = ReturnType<typeof createHold>

/** Ids that are held for a while; a time without end holds until it is replaced. */
export function createHold(now: () => number) {
  const until = new Map<string, number>()
  return {
    add(id: string, ms: number) {
      if (until.size >= PRUNE_AT) for (const [old, end] of until) if (end <= now()) until.delete(old)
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
/** A live message or reaction outlives page loads that began before it. */
export const LIVE_MS = 45_000

export type Holds = ReturnType<typeof createHolds>

export function createHolds(now: () => number) {
  const unread = new Map<string, number>()
  return {
    deleted: createHold(now),
    live: createHold(now),
    reactions: createHold(now),
    /** Chats that were just deleted or left. */
    left: createHold(now),
    /** Rises with each change that this page makes to a chat's unread count. */
    unreadRevision: (conversationId: string) => unread.get(conversationId) ?? 0,
    touchUnread(conversationId: string) {
      const revision = (unread.get(conversationId) ?? 0) + 1
      unread.set(conversationId, revision)
      return revision
    },
  }
}
