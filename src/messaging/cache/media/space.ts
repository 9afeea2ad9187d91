import type { CacheDriver, Row } from '../driver.ts'

const MIB = 1024 ** 2
const GIB = 1024 ** 3

/** Below this much free space, files that nobody used for longest make room... */
const CACHE_LOW_SPACE = 2 * GIB
/** ...until this much is free. */
const CACHE_FREE_TARGET = 3 * GIB
/** A computer with a full disk can't even say so. */
const RESERVE = 64 * MIB

/** Makes sure that so many bytes can be written. Runs inside a queued write. */
export function createMakeSpace({
  driver,
  check,
  isPinned,
  remove,
}: {
  driver: CacheDriver
  check: () => void
  isPinned: (id: string) => boolean
  remove: (row: Row) => Promise<void>
}) {
  return async (bytes: number) => {
    let free = await driver.freeSpace()
    if (free - bytes >= CACHE_LOW_SPACE) return
    let cursor = { accessed: -1, id: '' }
    for (;;) {
      const rows = await driver.all('evictionPage', cursor.accessed, cursor.accessed, cursor.id)
      if (!rows.length) break
      for (const row of rows) {
        check()
        cursor = { accessed: Number(row.accessed), id: String(row.id) }
        if (isPinned(cursor.id)) continue
        await remove(row)
        free = await driver.freeSpace()
        if (free - bytes >= CACHE_FREE_TARGET) return
      }
    }
    if (free < bytes + RESERVE) throw new Error('cache_disk_full')
  }
}
