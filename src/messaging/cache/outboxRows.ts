import type { CacheWrite, UnsentRow } from '../../lib/bridge.ts'
import { write, type CacheDriver } from './driver.ts'
import { isDiskFull, type Space } from './media/space.ts'
import type { Removals } from './removals.ts'
import type { MediaName, QueuedEntry } from './types.ts'
import type { WriteQueue } from './writeQueue.ts'

/** Without room on the disk, memory alone has to do. */
function unlessFull(error: unknown): false {
  if (!isDiskFull(error)) throw error
  return false
}

export type OutboxRows = Awaited<ReturnType<typeof openOutboxRows>>

/** Unsent messages. They are few and asked for all the time, so memory holds what the table holds. */
export async function openOutboxRows({
  driver,
  queue,
  removals,
  insist,
  now,
  mediaKey,
}: {
  driver: CacheDriver
  queue: WriteQueue
  removals: Removals
  insist: Space['insist']
  now: () => number
  mediaKey: (id: string, mime: string) => string
}) {
  const entries = new Map<string, QueuedEntry>()
  let messageIds = new Set<string>()
  let lastOrder = 0

  function remember(changed: readonly QueuedEntry[]) {
    for (const entry of changed) {
      if (entry.items.length) entries.set(entry.id, entry)
      else entries.delete(entry.id)
      lastOrder = Math.max(lastOrder, entry.order)
    }
    messageIds = new Set([...entries.values()].flatMap(({ items }) => items.map(({ message }) => message.id)))
  }

  const without = (entry: QueuedEntry, isGone: (messageId: string) => boolean): QueuedEntry => ({
    ...entry,
    items: entry.items.filter(({ message }) => !isGone(message.id)),
  })

  const rowOf = (entry: QueuedEntry): CacheWrite =>
    entry.items.length
      ? write('putOutbox', entry.id, entry.room, JSON.stringify(entry), now())
      : write('removeOutbox', entry.id)

  remember((await driver.all('outbox')).map(({ data }) => JSON.parse(String(data)) as QueuedEntry))
  // A kill may have come between the removal of a message and that of its entry.
  const buried = await removals.removedAmong([...messageIds])
  const stale = [...entries.values()].filter((entry) =>
    entry.items.some(({ message }) => buried.has(message.id)),
  )
  const mended = stale.map((entry) => without(entry, (id) => buried.has(id)))
  if (mended.length) await driver.batch(mended.map(rowOf))
  remember(mended)
  // Or between the copy of a file and the entry that it was made for.
  const needed = [...entries.values()].flatMap(({ items }) =>
    items.flatMap(({ message: { id, attachment } }) =>
      attachment ? [mediaKey(id, attachment.mimeType)] : [],
    ),
  )
  const unpinOthers = () => driver.batch([write('unpinAllBut', JSON.stringify(needed))])
  queue.mutate(unpinOthers).catch(() => {}) // the next start tries again

  return {
    inOrder: () => [...entries.values()].toSorted((a, b) => a.order - b.order),
    get: (entryId: string) => entries.get(entryId),
    holds: (messageId: string) => messageIds.has(messageId),
    isEmpty: () => entries.size === 0,
    nextOrder: () => ++lastOrder,

    put: (entry: QueuedEntry) =>
      queue.mutate(async () => {
        if (removals.isForgotten(entry.room)) throw new Error('cache_room_removed')
        const kept = without(entry, removals.isRemovedNow)
        const isKept = await insist(() => driver.batch([rowOf(kept)])).then(() => true, unlessFull)
        remember([kept])
        return isKept
      }),

    forget(entryId: string) {
      entries.delete(entryId)
      remember([])
    },

    remove: (entryId: string, media: readonly MediaName[] = []) =>
      queue.mutate(async () => {
        const unpins = media.map(({ id, mime }) => write('unpinMedia', mediaKey(id, mime)))
        await insist(() => driver.batch([write('removeOutbox', entryId), ...unpins]))
        entries.delete(entryId)
        remember([])
      }),

    /** In memory; the table's rows are changed together with the conversation's others. */
    dropRoom(room: string) {
      for (const entry of entries.values()) if (entry.room === room) entries.delete(entry.id)
      remember([])
    },

    /** What a fresh cache takes over from this one. */
    unsent: (): UnsentRow[] =>
      [...entries.values()]
        .filter((entry) => !removals.isForgotten(entry.room))
        .map((entry) => without(entry, removals.isRemovedNow))
        .filter((entry) => entry.items.length)
        .map((entry) => ({ id: entry.id, room: entry.room, data: JSON.stringify(entry), updated: now() })),
  }
}
