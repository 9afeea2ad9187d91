import type { CacheDriver, Row } from '../driver.ts'

const MIB = 1024 ** 2
const GIB = 1024 ** 3

/** Below this much free space, files that nobody used for longest make room... */
const CACHE_LOW_SPACE = 2 * GIB
/** ...until this much is free. */
const CACHE_FREE_TARGET = 3 * GIB
/** A computer with a full disk can't even say so. */
const RESERVE = 64 * MIB
/**
 * What was used so lately is probably still looked at, and would be fetched again at once: it goes only for what
 * would not fit otherwise.
 */
const IN_USE_MS = 10 * 60_000

const DISK_FULL = 'cache_disk_full'
export const isDiskFull = (error: unknown) => error instanceof Error && error.message === DISK_FULL

export type Space = ReturnType<typeof createSpace>

/** Room on the disk. Everything here runs inside a queued write. */
export function createSpace({
  driver,
  check,
  isPinned,
  remove,
  now,
}: {
  driver: CacheDriver
  check: () => void
  isPinned: (id: string) => boolean
  remove: (row: Row) => Promise<void>
  now: () => number
}) {
  /** Those that must go so that `free` reaches the target, longest unused first. */
  async function chooseIdle(begun: number) {
    const chosen: Row[] = []
    let free = begun
    let cursor = { accessed: -1, id: '' }
    for (;;) {
      const rows = await driver.all('evictionPage', cursor.accessed, cursor.accessed, cursor.id)
      if (!rows.length) return { chosen, free }
      for (const row of rows) {
        cursor = { accessed: Number(row.accessed), id: String(row.id) }
        const enough = cursor.accessed > now() - IN_USE_MS ? RESERVE : CACHE_FREE_TARGET
        if (free >= enough) return { chosen, free }
        if (isPinned(cursor.id)) continue
        chosen.push(row)
        free += Number(row.size)
      }
    }
  }

  /** Makes sure that so many bytes can be written. */
  async function makeSpace(bytes: number) {
    const free = (await driver.freeSpace()) - bytes
    if (free >= CACHE_LOW_SPACE) return
    const idle = await chooseIdle(free)
    // What can't fit in any case costs nobody a file.
    if (idle.free < 0) throw new Error(DISK_FULL)
    for (const row of idle.chosen) {
      check()
      await remove(row)
    }
    if ((await driver.freeSpace()) < bytes + RESERVE) throw new Error(DISK_FULL)
  }

  return {
    makeSpace,

    /**
     * For small writes that matter more than any file that can be had again. A full disk says so by its own name:
     * nobody must take the cache for a broken one.
     */
    async insist<T>(write: () => Promise<T>): Promise<T> {
      try {
        return await write()
      } catch (error) {
        if ((await driver.freeSpace()) >= RESERVE) throw error
        await makeSpace(0).catch(() => {}) // less than the reserve may be enough
        return write().catch(() => {
          throw new Error(DISK_FULL)
        })
      }
    },
  }
}
