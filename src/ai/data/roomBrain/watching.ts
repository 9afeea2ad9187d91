/*
 * Keeps screens up to date on what Brains do. For many rooms at once, feed messages, a timer and
 * changes of session all lead to one monitor, which loads the activity and tells the caller; for a
 * single room, a change in any of the Brain's tables is simply passed on. Whoever starts a watch
 * has to end it, with dispose or the returned function, or its timers and listeners live on.
 */
import { answer } from '../../../service/requests.ts'
import { watchFeed } from '../../../service/feed.ts'
import type { AiDataEnvironment } from '../foundation/index.ts'
import type { RoomActivitySnapshot } from '../records/index.ts'
import { createRoomActivityMonitor } from './activity.ts'

const BURST_MS = 150
const POLL_MS = 30_000
const LOAD_MS = 10_000
const BRAIN_TABLES = [
  'ai_room_brains',
  'ai_room_workflows',
  'ai_room_workflow_runs',
  'ai_agent_memory_scopes',
  'ai_room_brain_events',
]

export type ActivityWatch = { refresh(): Promise<void>; setActive(active: boolean): void; dispose(): void }
/**
 * Lets callers refresh and dispose without asking whether there was anything to watch.
 */
const inert: ActivityWatch = { refresh: async () => {}, setActive: () => {}, dispose: () => {} }

export const createWatching = ({ backend: client, appState, userId }: AiDataEnvironment) => ({
  /** What the Brain does in many rooms at once, for one person. */
  watchRoomTaskActivity(
    actorId: string,
    roomIds: readonly string[],
    onChange: (snapshot: RoomActivitySnapshot) => void,
  ): ActivityWatch {
    if (!client || !actorId || !roomIds.length) return inert
    let isActive = true
    let burst: ReturnType<typeof setTimeout> | undefined
    // Asked anew each time, as another person may have signed in since the watch began.
    const isCurrent = () => userId() === actorId
    const monitor = createRoomActivityMonitor({
      actorId,
      roomIds,
      onChange,
      read(ids, signal) {
        const request = client.rpc('brain_room_activity', { p_room_ids: ids })
        // one that is no longer wanted would hold up the next
        const abortSignal = (late: AbortSignal) => request.abortSignal(AbortSignal.any([signal, late]))
        return answer({ abortSignal }, LOAD_MS)
      },
    })
    // While the watch is inactive or somebody else is signed in, this resolves without loading
    // anything.
    const refresh = () => (isActive && isCurrent() ? monitor.refresh() : Promise.resolve())
    const soon = () => {
      // The first change starts the timer and later ones join it: changes at 0, 50 and 140 ms give
      // one refresh at 150. As the timer isn't restarted, a steady stream can't put the refresh
      // off for ever. It is cleared before refreshing, so that a change during the load starts a
      // new one.
      burst ??= setTimeout(() => {
        burst = undefined
        void refresh()
      }, BURST_MS)
    }
    const of = (table: string, column: string) => ({
      schema: 'public',
      table,
      filter: `${column}=eq.${actorId}`,
    })
    const stop = watchFeed({
      client,
      appState,
      name: 'brain-room-activity',
      bind: (channel) =>
        channel
          .on('postgres_changes', { ...of('ai_brain_task_events', 'actor_id'), event: 'INSERT' }, soon)
          .on('postgres_changes', { ...of('conversation_members', 'user_id'), event: '*' }, soon),
      subscribed: soon,
    })
    // Also told when a session merely goes on, as each time the window comes back: what is shown stays then.
    let isSignedIn = true
    const { data } = client.auth.onAuthStateChange((_, session) => {
      // Goes on only when the answer flips. A session of another person counts as signed out for
      // this watch.
      if (isSignedIn === (session?.user.id === actorId)) return
      isSignedIn = !isSignedIn
      monitor.reset(isActive && isSignedIn && isCurrent())
    })
    // Catches what the feed missed. It keeps ticking while the watch is inactive, but refresh then
    // does nothing.
    const poll = setInterval(() => void refresh(), POLL_MS)
    void refresh()
    return {
      refresh,
      setActive(active) {
        // Set before the reset, so that a refresh coming from it already sees the new state.
        isActive = active
        monitor.reset(active && isCurrent())
      },
      dispose() {
        // The pending burst, the poll, the session listener and the feed live outside the monitor,
        // so each is ended by itself.
        monitor.dispose()
        clearTimeout(burst)
        clearInterval(poll)
        data.subscription.unsubscribe()
        stop()
      },
    }
  },

  /** Every change of what a room's Brain works from. */
  subscribeToRoomBrain(roomId: string, changed: () => void): () => void {
    if (!client) return () => {}
    return watchFeed({
      client,
      appState,
      name: 'room-brain',
      // Hangs one listener per table on the same channel, each limited to this room.
      bind: (channel) =>
        BRAIN_TABLES.reduce(
          (bound, table) =>
            bound.on(
              'postgres_changes',
              { event: '*', schema: 'public', table, filter: `conversation_id=eq.${roomId}` },
              () => changed(),
            ),
          channel,
        ),
      subscribed: changed,
    })
  },
})
