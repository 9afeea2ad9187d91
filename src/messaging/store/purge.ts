// What was deleted must not stay on this computer.
import type { CacheSessions, LocalCache } from '../cache/index.ts'

export type Purge = (work: (cache: LocalCache) => Promise<void>) => Promise<void>

/** Never fails: a cache that can't forget is replaced by a fresh one, which knows nothing but the unsent. */
export function createPurge({
  caches,
  cache,
}: {
  caches: CacheSessions
  cache: () => LocalCache | null
}): Purge {
  return async (work) => {
    const open = cache()
    if (!open) return
    try {
      await work(open)
    } catch {
      if (open.valid) await caches.replaceLocalCache(open).catch(() => {})
    }
  }
}
