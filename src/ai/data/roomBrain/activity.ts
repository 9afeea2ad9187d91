/*
 * Loads how many unfinished tasks each room has, and keeps that up to date for one person.
 * `loadRoomActivity` reads the rooms in batches and accepts the answer whole or not at all.
 * `createRoomActivityMonitor` decides when to load and which result reaches `onChange`.
 * `selectRoomActivity` then picks the one state to show for a room.
 */
import type { BrainTaskStatus } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { RoomActivitySnapshot } from '../records/index.ts'
import { rowOf } from '../rows/index.ts'

/** The first has the highest priority: what waits for a person stands before what goes on by itself. */
export const roomActivityStatuses = [
  'waiting_input',
  'waiting_approval',
  'uncertain',
  'running',
  'planning',
  'verifying',
  'waiting_external',
  'queued',
  'waiting_retry',
  'paused',
] as const satisfies BrainTaskStatus[]

/**
 * 250 rooms take three reads, one after another: 100, 100 and 50.
 */
const ROOMS_AT_ONCE = 100

type Counts = RoomActivitySnapshot['rooms'][string]
type Load = {
  actorId: string
  roomIds: readonly string[]
  read: (roomIds: string[], signal: AbortSignal) => Promise<unknown>
}

/**
 * Counts are not added up: `{ running: 5, waiting_input: 1 }` gives `waiting_input` with 1. Null
 * when nothing is above zero or the room has no counts.
 */
export function selectRoomActivity(counts: Counts | undefined) {
  const status = roomActivityStatuses.find((one) => (counts?.[one] ?? 0) > 0)
  return status ? { status, count: counts![status]! } : null
}

export async function loadRoomActivity({
  actorId,
  roomIds,
  read,
  signal,
}: Load & { signal: AbortSignal }): Promise<RoomActivitySnapshot> {
  const rooms: RoomActivitySnapshot['rooms'] = {}
  // Called before and after each read, so an answer that arrives after an abort is dropped even if
  // `read` ignores the signal.
  const check = () => {
    if (signal.aborted) throw new Error('brain_room_activity_aborted')
  }
  const ids = [...new Set(roomIds)].toSorted()
  for (let start = 0; start < ids.length; start += ROOMS_AT_ONCE) {
    const batch = ids.slice(start, start + ROOMS_AT_ONCE)
    check()
    const reply = rowOf(await read(batch, signal)) ?? {}
    check()
    const entries = reply['rooms']
    if (reply['version'] !== 1 || reply['actorId'] !== actorId || !Array.isArray(entries))
      throw new Error('brain_room_activity_scope_mismatch')
    for (const entry of entries) {
      const { conversationId, counts } = rowOf(entry) ?? {}
      const isAsked = typeof conversationId === 'string' && batch.includes(conversationId)
      // A room that wasn't in this batch, one that came twice or a bad count rejects everything,
      // batches already read included. A room missing from the answer is no error and simply has
      // no entry.
      if (!isAsked || conversationId in rooms || !areCounts(counts))
        throw new Error('brain_room_activity_invalid')
      rooms[conversationId] = counts
    }
  }
  return { actorId, available: true, rooms }
}

const areCounts = (value: unknown): value is Counts =>
  !!rowOf(value) &&
  Object.entries(value as object).every(
    ([status, count]) =>
      (roomActivityStatuses as readonly string[]).includes(status) &&
      Number.isSafeInteger(count) &&
      count >= 0,
  )

/** One load at a time; what was asked for meanwhile is loaded after it, and only the newest answer counts. */
export function createRoomActivityMonitor({
  onChange,
  ...load
}: Load & { onChange: (snapshot: RoomActivitySnapshot) => void }) {
  const empty: RoomActivitySnapshot = { actorId: load.actorId, available: false, rooms: {} }
  let last = empty
  let isDisposed = false
  let isActive = true
  // Raised by `reset` and `dispose`. A load remembers the value it began with and isn't published
  // if it has changed since.
  let epoch = 0
  let isLoading = false
  let again = false
  let running: AbortController | undefined

  const publish = (snapshot: RoomActivitySnapshot) => {
    last = snapshot
    onChange(snapshot)
  }

  async function refresh(): Promise<void> {
    if (isDisposed || !isActive) return
    if (isLoading) {
      again = true
      return
    }
    again = false
    isLoading = true
    const own = epoch
    running = new AbortController()
    const { signal } = running
    // A failed load keeps the rooms last told and marks them as not available, so `refresh`
    // doesn't reject because of it.
    const snapshot = await loadRoomActivity({ ...load, signal }).catch(() => ({ ...last, available: false }))
    isLoading = false
    // With `again` set, this result is already out of date and is skipped; the load started below
    // brings the one to tell.
    if (!isDisposed && isActive && own === epoch && !again) publish(snapshot)
    if (again) await refresh()
  }

  return {
    refresh,
    reset(active: boolean) {
      epoch += 1
      isActive = active
      // A load still under way can't be joined by another, so the new one is left to its end,
      // where `refresh` sees the flag. Switching off clears a wish made earlier.
      again = active && isLoading
      running?.abort()
      if (isDisposed) return
      publish(empty)
      if (active && !isLoading) void refresh()
    },
    dispose() {
      isDisposed = true
      epoch += 1
      running?.abort()
    },
  }
}
