import { useEffect } from 'react'
import { useAuth } from '../../../accounts/index.ts'
import { usePath, useRouter } from '../../../page/navigation/index.ts'
import { desktopBridge, keyValue, storageKeys } from '../../../page/storage/index.ts'
import { validCloudRoute } from './cloudRoutes.ts'

/** Opens bots, channels and invites that links name; a link opened before sign-in waits for it. */
export function CloudNavigation() {
  const { user, loading } = useAuth()
  const path = usePath()
  const router = useRouter()
  // Whoever still has to choose a name would be sent away from the link at once.
  const settled = !!user && !user.needsProfileName && !user.needsPhoneOnboarding

  useEffect(() => {
    if (loading) return undefined
    let current = true

    async function keep() {
      await keyValue.set(storageKeys.pendingRoute, path)
      if (!current) return
      // A link that came while somebody typed their name there must not cover it with an empty entry.
      if (router.canGoBack()) router.back()
      else router.replace('/')
    }
    async function resume() {
      const route = await keyValue.get(storageKeys.pendingRoute)
      if (!route || !current) return
      await keyValue.remove(storageKeys.pendingRoute)
      if (validCloudRoute(route)) router.navigate(route)
    }

    if (settled) void resume()
    else if (validCloudRoute(path)) void keep()
    return () => {
      current = false
    }
  }, [settled, loading, path, router])

  useEffect(() => {
    const bridge = desktopBridge()
    if (!bridge) return undefined
    const open = (route: string | null) => {
      if (route && validCloudRoute(route)) router.navigate(route)
    }
    const takePending = () => bridge.takeCloudLink().catch(() => null)
    void takePending().then(open)
    return bridge.onCloudLink((route) => {
      open(route)
      void takePending() // the shell's own copy of the same link
    })
  }, [router])

  return null
}
