import type { UnsentRow } from '../../lib/bridge.ts'
import type { AttachmentKind } from '../types.ts'
import { openDriver, type CacheChannel } from './driver.ts'
import { openLocalCache, type OpenCache } from './localCache.ts'
import type { CacheSessions, LocalCache } from './types.ts'

/** After a failure to open, nobody waits for another attempt more often than this. */
const RETRY_MS = 5_000

export function createCacheSessions({
  cache: request,
  now,
}: {
  cache: CacheChannel | null
  now: () => number
}): CacheSessions {
  let actor: string | null = null
  let active: OpenCache | null = null
  let current: Promise<OpenCache | null> = Promise.resolve(null)
  let failedAt = -Infinity
  /**
   * Accounts whose cache must begin anew, and the unsent messages that go on there. Until that is done the old
   * files lie where they are: should the application end before, nothing is lost.
   */
  const retired = new Map<string, UnsentRow[]>()
  /** Rises with every change of the cache: whoever was overtaken closes what it opened. */
  let generation = 0

  const removals = listeners<[LocalCache, string]>()
  const evictions = listeners<[string]>()
  const ends = listeners<[]>()
  const clears = listeners<[LocalCache, readonly AttachmentKind[]]>()

  async function open(userId: string): Promise<OpenCache> {
    const driver = await openDriver(request!, await accountName(userId), retired.get(userId))
    retired.delete(userId)
    return openLocalCache({
      userId,
      driver,
      now,
      on: { messageRemoved: removals.tell, mediaEvicted: evictions.tell, mediaCleared: clears.tell },
    })
  }

  /** Makes a new current cache once `before` is done. */
  function change(userId: string | null, before: () => Promise<unknown>) {
    const mine = ++generation
    actor = userId
    active = null
    ends.tell()
    current = (async () => {
      try {
        await before()
        if (!userId || !request || mine !== generation) return null
        const cache = await open(userId)
        if (mine !== generation) {
          await cache.close(false)
          return null
        }
        active = cache
        return cache
      } catch {
        if (mine === generation) failedAt = now()
        return null
      }
    })()
    return current
  }

  function selectLocalCacheActor(userId: string | null): Promise<LocalCache | null> {
    if (userId === actor) return getLocalCache()
    const previous = current
    // Files of another account are removed by the shell when the next one opens.
    return change(userId, async () => (await previous)?.close(false).catch(() => {}))
  }

  async function getLocalCache(userId = actor): Promise<LocalCache | null> {
    if (userId !== actor) return null
    const asked = current
    const cache = await asked
    if (asked !== current) return getLocalCache(userId)
    const retry = !cache && actor && request && Math.abs(now() - failedAt) >= RETRY_MS
    return retry ? change(actor, async () => {}) : cache
  }

  return {
    selectLocalCacheActor,
    getLocalCache,
    activeLocalCache: () => active,

    async clearLocalCache(userId) {
      // Another account's files were removed when this one's were opened.
      if (actor && actor !== userId) return
      const previous = current
      retired.delete(userId)
      await change(null, async () => {
        const cache = await previous
        if (cache) await cache.close(true)
        else if (request) await (await openDriver(request, await accountName(userId))).close(true)
      })
    },

    async replaceLocalCache(broken) {
      if (active !== broken) return getLocalCache(broken.userId)
      const { userId, retire } = active
      return change(userId, async () => retired.set(userId, await retire()))
    },

    observeMessageRemovals: removals.add,
    observeCacheEvictions: evictions.add,
    observeCacheEnds: ends.add,
    observeMediaClears: clears.add,
  }
}

/** The shell knows accounts by a hash of their id. */
async function accountName(userId: string): Promise<string> {
  const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(userId))
  return Array.from(new Uint8Array(hash), (byte) => byte.toString(16).padStart(2, '0')).join('')
}

function listeners<T extends unknown[]>() {
  const all = new Set<(...event: T) => void>()
  return {
    add: (listener: (...event: T) => void) => {
      all.add(listener)
      return () => void all.delete(listener)
    },
    tell: (...event: T) => {
      for (const listener of all) {
        try {
          listener(...event)
        } catch (error) {
          console.error(error) // one listener's fault is no reason to skip the others, nor the removal
        }
      }
    },
  }
}
