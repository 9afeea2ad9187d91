import { startTransition } from 'react'
import { useRouter } from '../navigation/index.ts'
import type { DesktopPanel } from './chatFilter.ts'

/** What the dock does. A panel that has yet to be loaded leaves the one before in its place meanwhile. */
export function useShowPanel() {
  const router = useRouter()
  return (panel: DesktopPanel) => startTransition(() => router.setParams({ panel }))
}
