import { useEffect } from 'react'
import { useAuth } from '../../../accounts/index.ts'
import { useCallPhase } from '../../../calls/index.ts'
import { inBackground } from '../../../lib/work/matter.ts'
import { desktopBridge } from '../../../page/storage/index.ts'

/** The system asks for microphone and camera early, and not while somebody's first call rings. */
export function CallPermissionSetup() {
  const userId = useAuth().user?.id
  const isIdle = useCallPhase() === 'idle'

  useEffect(() => {
    const bridge = desktopBridge()
    if (bridge && userId && isIdle) inBackground(bridge.setupPermissions()) // the shell does it once for each of its runs
  }, [userId, isIdle])

  return null
}
