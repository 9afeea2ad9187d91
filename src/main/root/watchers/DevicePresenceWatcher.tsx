/*
 * Watches this device's registration for as long as somebody is signed in, and leads to the start
 * page when the device was signed out elsewhere.
 */
import { useEffect, useEffectEvent } from 'react'
import { useAuth } from '../../../accounts/index.ts'
import { appState } from '../../../page/appState.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { isSupabaseConfigured, supabase } from '../../boot/supabase.ts'
import { watchDevice, type DeviceMarks } from './devicePresence.ts'

export function DevicePresenceWatcher({ device }: { device: DeviceMarks }) {
  const auth = useAuth()
  const router = useRouter()
  const userId = auth.user?.id

  // An effect event sees the current auth and router without being a dependency, so their changes
  // don't restart the watch.
  const leave = useEffectEvent(async () => {
    // Whatever could not be cleared: this profile is no longer open here.
    await auth.discardRemoteSignedOutSession().catch(() => {})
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
