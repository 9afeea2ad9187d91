import type { SupabaseClient } from '@supabase/supabase-js'

const HEARTBEAT_MS = 25_000

/** What accounts know of this computer. */
export type DeviceMarks = {
  ensureDeviceRegistered(userId: string): Promise<unknown>
  getOrCreateDeviceId(userId: string): Promise<string>
  touchDevicePresence(userId: string): Promise<void>
  markDeviceInactive(userId: string): Promise<void>
}

type AppState = {
  isForeground(): boolean
  observe(listener: (change: 'active' | 'inactive' | 'focus' | 'online') => void): () => void
}

type Options = {
  userId: string
  device: DeviceMarks
  /** Null when this build names no service. */
  client: Pick<SupabaseClient, 'channel' | 'removeChannel'> | null
  appState: AppState
  /** Called once, when this computer was signed out from another one. */
  onSignedOut: () => void
}

/** Keeps this computer registered and "there" while somebody is signed in; answers how to stop. */
export function watchDevice({ userId, device, client, appState, onSignedOut }: Options): () => void {
  let stopped = false
  let endSignOutWatch = () => {}

  const stopWatching = appState.observe((change) => {
    if (change === 'focus' || change === 'active' || change === 'inactive') markPresence()
  })
  const timer = setInterval(() => appState.isForeground() && heartbeat(), HEARTBEAT_MS)

  function stop() {
    stopped = true
    stopWatching()
    clearInterval(timer)
    endSignOutWatch()
  }

  function signedOut() {
    if (stopped) return
    stop()
    onSignedOut()
  }

  /** Anything else that fails is tried again by the next heartbeat. */
  function isSignOut(error: unknown) {
    const told = error instanceof Error && error.name === 'RemoteDeviceSignedOutError'
    if (told) signedOut()
    return told
  }

  const register = () => device.ensureDeviceRegistered(userId).catch(isSignOut)

  function heartbeat() {
    if (stopped) return
    device.touchDevicePresence(userId).catch((error: unknown) => {
      if (!isSignOut(error) && !stopped) void register()
    })
  }

  function markPresence() {
    if (stopped) return
    if (appState.isForeground()) heartbeat()
    else device.markDeviceInactive(userId).catch(() => {}) // the service lets the mark run out by itself
  }

  async function followSignOut(service: NonNullable<typeof client>) {
    const id = await device.getOrCreateDeviceId(userId)
    if (stopped) return
    const channel = service
      .channel(`device-signout:${id}`)
      .on(
        'postgres_changes',
        { event: 'UPDATE', schema: 'public', table: 'devices', filter: `id=eq.${id}` },
        (change) => change.new.signed_out_at && signedOut(),
      )
      .subscribe()
    endSignOutWatch = () => void service.removeChannel(channel)
  }

  void register()
  if (client) followSignOut(client).catch(() => {}) // heartbeats notice a sign-out too, only later
  heartbeat()

  return stop
}
