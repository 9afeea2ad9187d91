import { useEffect, useEffectEvent, useState } from 'react'
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'

import { useMessenger } from '../../messaging/index.ts'
import { appState } from '../../page/appState.ts'
import { useCallHistories, useCalls } from '../CallProvider.tsx'
import type { RecentCalls } from '../history/recentCalls.ts'

/**
 * Also serves as a marker: the code below compares with this very object to learn whether the real
 * list has come.
 */
const nothing: RecentCalls = {
  store: createStore(() => ({ items: [], hasMore: false, loading: true, error: false })),
  refresh: async () => {},
  loadMore: async () => {},
}
/**
 * For when there is no loader at all: `loading` is false, so no spinner waits for something that
 * can't arrive.
 */
const none: RecentCalls = {
  ...nothing,
  store: createStore(() => ({ items: [], hasMore: false, loading: false, error: false })),
}

/** The newest calls of all chats, kept fresh for as long as the screen is in front. */
export function useRecentCalls(active: boolean) {
  const load = useCallHistories()
  const messenger = useMessenger()
  const { store: call } = useCalls()
  const [calls, setCalls] = useState(load ? nothing : none)
  const state = useStore(calls.store)

  useEffect(() => {
    let isOver = false
    void load?.().then((histories) => {
      // A function rather than a list, so that each call of it reads the conversations as they are
      // then.
      const conversationIds = () => messenger.store.getState().conversations.map(({ id }) => id)
      // Only the placeholder is replaced. If the effect runs again, a list already made stays,
      // with what it has loaded.
      if (!isOver) setCalls((known) => (known === nothing ? histories.recentCalls(conversationIds) : known))
    })
    return () => {
      isOver = true
    }
  }, [load, messenger])

  const refresh = useEffectEvent(() => void calls.refresh())
  useEffect(() => {
    // The placeholder has nothing to refresh; when the real list replaces it, `calls` changes and
    // the effect runs again.
    if (!active || calls === nothing) return undefined
    refresh()
    let wasForeground = appState.isForeground()
    const ends = [
      messenger.observeMessengerRecovery(() => refresh()),
      appState.observe(() => {
        const isForeground = appState.isForeground()
        // Only the step from background to foreground counts, not every notice of the observer.
        if (isForeground && !wasForeground) refresh()
        wasForeground = isForeground
      }),
      // The one that has just ended belongs here too.
      call.subscribe((next, before) => {
        // Other changes of the call's store pass by: `ended` to `idle` refreshes, `idle` to `idle`
        // doesn't.
        if (next.phase === 'idle' && before.phase !== 'idle') refresh()
      }),
    ]
    return () => ends.forEach((end) => end())
  }, [active, calls, messenger, call])

  return { ...state, refresh: calls.refresh, loadMore: calls.loadMore }
}
