import { useEffect } from 'react'
import { useAuth } from '../../accounts/index.ts'
import { useMessengerState } from '../../messaging/index.ts'
import { usePreferences } from '../../page/preferences/index.ts'
import { desktopBridge } from '../../page/storage/index.ts'

const PATIENCE_MS = 12_000

let lifted = false

/** The shell covers the window while the interface starts; it is told once in a page's life. */
function liftCover() {
  if (lifted) return
  lifted = true
  desktopBridge()?.ready()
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
export function BrandSplash() {
  const { user, loading } = useAuth()
  const { ready } = usePreferences()
  const chatsShown = useMessengerState((state) => !state.loading || state.conversations.length > 0)
  const enough = ready && !loading && (!user || chatsShown)

  useEffect(() => (enough ? whenDrawn(liftCover) : undefined), [enough])

  useEffect(() => {
    const timer = setTimeout(liftCover, PATIENCE_MS)
    return () => clearTimeout(timer)
  }, [])

  return null
}
