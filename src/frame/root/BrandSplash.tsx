import { useEffect } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { useMessengerState } from '../../messaging/index.ts'
import { usePreferences } from '../preferences/index.ts'
import { desktopBridge } from '../storage/index.ts'

const PATIENCE_MS = 12_000

let lifted = false

/** The shell covers the window while the interface starts; it is told once in a page's life. */
function liftCover() {
  if (lifted) return
  lifted = true
  desktopBridge()?.ready()
}

/** Decides when there is enough to see. */
export function BrandSplash() {
  const { user, loading } = useAuth()
  const { ready } = usePreferences()
  const chatsShown = useMessengerState((state) => !state.loading || state.conversations.length > 0)
  const enough = ready && !loading && (!user || chatsShown)

  useEffect(() => {
    if (enough) liftCover()
  }, [enough])

  useEffect(() => {
    const timer = setTimeout(liftCover, PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [])

  return null
}
