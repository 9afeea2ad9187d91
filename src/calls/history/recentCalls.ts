// The newest calls of all chats together.
import { createStore } from 'zustand/vanilla'

import { inLanes } from '../../lib/work/inLanes.ts'
import { newestFirst, type CallCursor, type RecentCall } from './entries.ts'
import type { CallHistoryPage, CallHistoryService } from './historyService.ts'

const PAGE = 50
const AT_ONCE = 4

type State = { items: readonly RecentCall[]; hasMore: boolean; loading: boolean; error: boolean }

export type RecentCalls = ReturnType<typeof createRecentCalls>

/** For a service that is asked chat by chat. All get the same cursor, so the next page begins where this one ends. */
export async function loadRecentCallsPage(
  conversationIds: readonly string[],
  load: CallHistoryService['getMissedCallHistory'],
  cursor: CallCursor | undefined,
): Promise<CallHistoryPage<RecentCall>> {
  const items: RecentCall[] = []
  let hasMore = false
  // A chat named twice would be read twice and its calls doubled. Chats answer in any order, which
  // is why sorting waits until all are in.
  await inLanes([...new Set(conversationIds)], AT_ONCE, async (conversationId) => {
    const page = await load(conversationId, cursor)
    items.push(...page.items.map((entry) => ({ ...entry, conversationId })))
    hasMore ||= page.hasMore
  })
  // Calls beyond the page are cut, not lost: they are older than its last call, which is the next
  // cursor. Chats giving 50 and 40 calls make 90, so 50 are shown and there is more, even if
  // neither chat has another page.
  return { items: items.toSorted(newestFirst).slice(0, PAGE), hasMore: hasMore || items.length > PAGE }
}

export function createRecentCalls({
  service,
  conversationIds,
}: {
  service: Pick<CallHistoryService, 'getRecentCalls' | 'getMissedCallHistory'>
  conversationIds: () => readonly string[]
}) {
  // `loading` is true before anything is asked for, so an empty list isn't taken for an answer.
  const store = createStore<State>(() => ({ items: [], hasMore: false, loading: true, error: false }))
  let isBusy = false
  /** The call that just ended may be missing in what is on its way. */
  let isStale = false

  async function load(isOlder: boolean): Promise<void> {
    if (isBusy) {
      // Only a refresh is remembered. An older page asked for meanwhile is dropped and has to be
      // asked for again.
      isStale ||= !isOlder
      return
    }
    const { items: before, hasMore } = store.getState()
    if (isOlder && !hasMore) return
    isBusy = true
    store.setState({ loading: true, error: false })
    const cursor = isOlder ? before.at(-1) : undefined
    try {
      const page =
        (await service.getRecentCalls(cursor)) ??
        (await loadRecentCallsPage(conversationIds(), service.getMissedCallHistory, cursor))
      // A refresh begins again with the first page: older pages loaded before go, and the cursor
      // with them.
      const items = isOlder ? [...before, ...page.items] : page.items
      store.setState({ items, hasMore: page.hasMore, loading: false })
    } catch {
      // The calls and `hasMore` stay as they were, so the same page can be tried again.
      store.setState({ loading: false, error: true })
    }
    isBusy = false
    if (!isStale) return
    isStale = false
    // However many refreshes came meanwhile, one more load makes up for them, also after a
    // failure. `isBusy` has to be false by now, or this would only leave another note.
    await load(false)
  }

  return { store, refresh: () => load(false), loadMore: () => load(true) }
}
