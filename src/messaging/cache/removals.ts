// What was removed must never come back: not from an answer that was on its way, not from a write that waited.
import type { CacheDriver } from './driver.ts'
import { write } from './driver.ts'
import { createRecentMap } from './recentMap.ts'
import type { HistoryRead } from './types.ts'
import type { WriteQueue } from './writeQueue.ts'

export type Removals = ReturnType<typeof createRemovals>

export function createRemovals({ driver, queue }: { driver: CacheDriver; queue: WriteQueue }) {
  /** Removed since the cache was opened; older ones only have their tombstone. */
  const removed = createRecentMap<true>(2000)
  const forgotten = new Set<string>()
  const roomEpochs = new Map<string, number>()
  let removalEpoch = 0

  const roomEpoch = (room: string) => roomEpochs.get(room) ?? 0

  function checkRead(read: HistoryRead) {
    queue.check()
    const stale =
      forgotten.has(read.room) ||
      roomEpoch(read.room) !== read.roomEpoch ||
      removalEpoch !== read.removalEpoch
    if (stale) throw new Error('cache_history_changed')
  }

  async function buried(ids: readonly string[]): Promise<Set<string>> {
    if (!ids.length) return new Set()
    const rows = await driver.all('albumTombstones', JSON.stringify(ids))
    return new Set(rows.map((row) => String(row.id)))
  }

  return {
    roomEpoch,
    isForgotten: (room: string) => forgotten.has(room),
    /** Without asking the database: removed since the cache was opened. */
    isRemovedNow: (id: string) => removed.has(id),

    isRemoved: async (id: string) => {
      return removed.has(id) || (await driver.all('tombstone', id)).length > 0
    },

    /** Those of the ids that were removed at any time. */
    async removedAmong(ids: readonly string[]): Promise<Set<string>> {
      const found = await buried(ids)
      for (const id of ids) if (removed.has(id)) found.add(id)
      return found
    },

    markRemoved(id: string) {
      removalEpoch += 1
      removed.set(id, true)
    },

    markRoom(room: string, forget: boolean) {
      removalEpoch += 1
      roomEpochs.set(room, roomEpoch(room) + 1)
      if (forget) forgotten.add(room)
    },

    /** A conversation that came back is cached again. */
    welcomeBack(rooms: readonly string[]) {
      for (const room of rooms) forgotten.delete(room)
    },

    beginHistoryRead: (room: string): HistoryRead => {
      queue.check()
      return { room, roomEpoch: roomEpoch(room), removalEpoch }
    },

    async reconcileLiveMessageIds(read: HistoryRead, ids: readonly string[]) {
      checkRead(read)
      const wrongly = await buried(ids)
      checkRead(read)
      if (!wrongly.size) return
      await queue.mutate(async () => {
        const writes = [...wrongly].map((id) => write('removeTombstone', id))
        await queue.writeAll(writes, () => checkRead(read))
        checkRead(read)
        for (const id of wrongly) removed.delete(id)
      })
    },
  }
}
