/*
 * Watches this device for as long as somebody is signed in, and goes back to the start address
 * when the watch reports that the session was ended. It draws nothing.
 */
import { useEffect, useEffectEvent } from 'react'
import { useAuth } from '../../../accounts/index.ts'
import { isSupabaseConfigured, supabase } from '../../backend/index.ts'
import { useRouter } from '../../navigation/index.ts'
import { appState } from '../../pageState/index.ts'
import { watchDevice, type DeviceMarks } from './devicePresence.ts'

export function DevicePresenceWatcher({ device }: { device: DeviceMarks }) {
  const auth = useAuth()
  const router = useRouter()
  const userId = auth.user?.id

  // An effect event sees the latest `auth` and `router` without being a dependency, so the watch
  // restarts only for another user or device.
  const leave = useEffectEvent(async () => {
    // Whatever could not be cleared: this profile is no longer open here.
    await auth.discardRemoteSignedOutSession().catch(() => {})
    // Runs only once the discard has settled, whether it succeeded or failed.
    router.replace('/')
  })

  useEffect(() => {
    if (!userId) return undefined
    return watchDevice({
      userId,
      device,
      client: isSupabaseConfigured ? supabase : null,
      appState,
      onSignedOut: () => void leave(),
    })
  }, [userId, device])

  return null
}
