import { useEffect, useEffectEvent } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { LAUNCH_OVERLAY_ID } from '../../lib/bridge.ts'
import { useMessengerState } from '../../messaging/index.ts'
import { usePreferences } from '../../page/preferences/index.ts'
import { desktopBridge } from '../../page/storage/index.ts'

const PATIENCE_MS = 12_000

let lifted = false

/** The shell covers the window while the interface starts; it is told once in a page's life. */
function liftCover(drawn: () => void) {
  if (lifted) return
  lifted = true
  desktopBridge()?.ready()
  const isCovered = () => document.getElementById(LAUNCH_OVERLAY_ID) !== null
  requestAnimationFrame(function look() {
    requestAnimationFrame(isCovered() ? look : drawn)
  })
}

/** A screen that has yet to be loaded, or only leads on to another one, has nothing to press: it isn't the first. */
function whenDrawn(then: () => void): () => void {
  let frame = requestAnimationFrame(function look() {
    const controls = [...document.querySelectorAll('main :is(button, input)')]
    if (controls.some((control) => control.checkVisibility())) then()
    else frame = requestAnimationFrame(look)
  })
  return () => cancelAnimationFrame(frame)
}

/** Decides when there is enough to see. */
export function BrandSplash({ drawn = () => {} }: { drawn?: (() => void) | undefined }) {
  const { user, loading } = useAuth()
  const { ready } = usePreferences()
  const chatsShown = useMessengerState((state) => !state.loading || state.conversations.length > 0)
  const enough = ready && !loading && (!user || chatsShown)

  const lift = useEffectEvent(() => liftCover(drawn))

  useEffect(() => (enough ? whenDrawn(() => lift()) : undefined), [enough])

  useEffect(() => {
    const timer = setTimeout(() => lift(), PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [])

  return null
}
