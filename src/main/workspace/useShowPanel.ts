import { startTransition } from 'react'
import type { DesktopPanel } from '../../page/layout/DesktopSidebarNavigation.tsx'
import { useRouter } from '../../page/navigation/index.ts'

/** What the dock does. A panel that has yet to be loaded leaves the one before in its place meanwhile. */
export function useShowPanel() {
  const router = useRouter()
  return (panel: DesktopPanel) => startTransition(() => router.setParams({ panel }))
}
