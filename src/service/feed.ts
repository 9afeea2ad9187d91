// One channel of changes that stays alive: rebuilt after errors, silence, sleep and a lost network.
import type { RealtimeChannel, SupabaseClient } from '@supabase/supabase-js'

import type { AppState } from './surroundings.ts'

const FIRST_REBUILD_MS = 700
const SLOWEST_REBUILD_MS = 10_000
const HEALTH_MS = 8000
/** What a first subscription may take. */
const GRACE_MS = 20_000
/** After a longer absence the connection may be dead without knowing it. */
const LONG_ABSENCE_MS = 5000

function realtimeNeedsRecovery(subscribed: boolean, connected: boolean, age: number): boolean {
  return subscribed ? !connected : age >= GRACE_MS
}

export function watchFeed({
  client,
  name,
  appState,
  bind,
  subscribed,
}: {
  client: SupabaseClient
  name: string
  appState: AppState
  bind: (channel: RealtimeChannel) => RealtimeChannel
  /** Each time the feed begins: nothing is known of what happened before. */
  subscribed: () => void
}): () => void {
  let stopped = false
  let isSubscribed = false
  let startedAt = performance.now()
  let rebuilding: ReturnType<typeof setTimeout> | undefined
  let pause = FIRST_REBUILD_MS
  let absentSince = appState.isActive() ? null : Date.now()
  let channel: RealtimeChannel | undefined
  channel = build()

  function build(): RealtimeChannel {
    startedAt = performance.now()
    // A name that was used before would give back the channel that is just being closed.
    const made = bind(client.channel(`ruvo-${name}-${crypto.randomUUID()}`))
    made.subscribe((status) => {
      if (stopped || made !== channel) return
      if (status !== 'SUBSCRIBED') return rebuild()
      clearTimeout(rebuilding)
      rebuilding = undefined
      isSubscribed = true
      pause = FIRST_REBUILD_MS
      subscribed()
    })
    return made
  }

  function rebuild() {
    if (stopped || rebuilding) return
    isSubscribed = false
    rebuilding = setTimeout(() => {
      rebuilding = undefined
      const old = channel
      channel = build()
      if (old) void client.removeChannel(old).catch(() => {})
    }, pause)
    pause = Math.min(pause * 2, SLOWEST_REBUILD_MS)
  }

  /** At once, however long the next attempt was put off. */
  function reconnect() {
    clearTimeout(rebuilding)
    rebuilding = undefined
    pause = FIRST_REBUILD_MS
    const begin = async () => {
      await client.realtime.disconnect()
      if (stopped) return
      client.realtime.connect()
      rebuild()
    }
    begin().catch(rebuild)
  }

  let checkedAt = Date.now()
  const health = setInterval(() => {
    const now = Date.now()
    // Nobody says that the machine slept, and its old connection looks alive for a while.
    const slept = now - checkedAt >= HEALTH_MS + LONG_ABSENCE_MS
    checkedAt = now
    if (!appState.isActive()) return
    if (slept) reconnect()
    else if (
      realtimeNeedsRecovery(isSubscribed, client.realtime.isConnected(), performance.now() - startedAt)
    )
      rebuild()
  }, HEALTH_MS)

  const stopWatching = appState.observe((change) => {
    if (change === 'inactive') absentSince ??= Date.now()
    const wasAway = absentSince !== null && Date.now() - absentSince >= LONG_ABSENCE_MS
    if (change === 'active') absentSince = null
    if (change === 'online' || (change === 'active' && wasAway)) reconnect()
  })

  return () => {
    stopped = true
    stopWatching()
    clearInterval(health)
    clearTimeout(rebuilding)
    if (channel) void client.removeChannel(channel).catch(() => {})
  }
}
