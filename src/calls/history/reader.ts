// The calls of one chat, page by page. What is shown stays until something better is known: a failed load changes
// nothing, and the next one makes up for it.
import { createStore } from 'zustand/vanilla'

import { isKept, newestFirst, timeKey, type CallCursor, type CallHistoryEntry } from './entries.ts'
import type { CallHistoryPage } from './historyService.ts'

type Load = (cursor?: CallCursor) => Promise<CallHistoryPage>
type State = {
  /** The newest first. */
  items: readonly CallHistoryEntry[]
  /** It has been looked for. */
  ready: boolean
}

export type CallHistoryReader = ReturnType<typeof createCallHistoryReader>

export function createCallHistoryReader({ load, now }: { load: Load; now: () => number }) {
  const store = createStore<State>(() => ({ items: [], ready: false }))
  const removed = new Set<string>()
  let consumers = 0
  /** A load that outlived the last one who wanted it is dropped. */
  let epoch = 0
  let isBusy = false
  let waiting = { refresh: false, older: false }
  let hasMore = true
  /** The oldest call of the pages loaded so far. */
  let cursor: CallCursor | undefined
  let clearedAt: string | null = null
  let revision: string | null = null
  let minutes: number | null | undefined

  function show(items: readonly CallHistoryEntry[]) {
    const shown = items.filter((entry) => !removed.has(entry.id) && isKept(entry, minutes, now()))
    if (JSON.stringify(shown) !== JSON.stringify(store.getState().items)) store.setState({ items: shown })
  }

  function take(page: CallHistoryPage, isOlder: boolean) {
    const cleared = page.clearedAt ?? null
    let kept = store.getState().items
    if (cleared) kept = kept.filter(({ createdAt }) => timeKey(createdAt) > timeKey(cleared))
    if (cleared !== clearedAt || (page.deletionRevision ?? null) !== revision) {
      if (isOlder) {
        waiting.refresh = true // it continues a history that is no more
        return
      }
      kept = []
      cursor = undefined
      hasMore = true
      clearedAt = cleared
      revision = page.deletionRevision ?? null
    }
    const last = page.items.at(-1)
    // What the newest page spans, it replaces: calls that are gone from the service go here too.
    if (!isOlder) kept = page.hasMore && last ? kept.filter((entry) => newestFirst(last, entry) < 0) : []
    const byId = new Map([...kept, ...page.items].map((entry) => [entry.id, entry]))
    show([...byId.values()].toSorted(newestFirst))
    if (!isOlder && cursor && page.hasMore) return // older pages were read already
    cursor = last
    hasMore = page.hasMore
  }

  async function read(isOlder: boolean): Promise<void> {
    if (!consumers || (isOlder && !hasMore)) return
    if (isBusy) {
      waiting[isOlder ? 'older' : 'refresh'] = true
      return
    }
    const mine = epoch
    isBusy = true
    const page = await load(isOlder ? cursor : undefined).catch(() => null)
    if (mine !== epoch) return
    if (page) take(page, isOlder)
    if (!store.getState().ready) store.setState({ ready: true })
    isBusy = false
    const { refresh, older } = waiting
    waiting = { refresh: false, older: refresh && older }
    if (refresh || older) await read(!refresh)
  }

  return {
    store,
    refresh: () => read(false),
    older: () => read(true),

    /** Leaves out what the chat keeps no longer. */
    prune(retentionMinutes: number | null | undefined) {
      minutes = retentionMinutes
      show(store.getState().items)
    },

    /** Hidden by this person: never shown again, whatever a late answer says. */
    remove(ids: readonly string[]) {
      for (const id of ids) removed.add(id)
      show(store.getState().items)
    },

    isInUse: () => consumers > 0,
    /** Reads as long as somebody wants it; the answer ends that. */
    start(): () => void {
      consumers += 1
      if (consumers === 1) void read(false)
      return () => {
        consumers -= 1
        if (consumers) return
        epoch += 1
        isBusy = false
        waiting = { refresh: false, older: false }
      }
    },
  }
}
