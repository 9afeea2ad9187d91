import { useCloud } from '../../../cloud/index.ts'
import { AI_PLATFORM_ENABLED, isChatsPath, usePath } from '../../../page/navigation/index.ts'
import { useWideWindow } from '../../../ui/index.ts'
import { later } from '../../../ui/later.tsx'
import { WorkspaceLinks } from './WorkspaceLinks.tsx'

const CloudShortcuts = later(async () => (await import('./CloudShortcuts.tsx')).CloudShortcuts)

/** The ways out of the chats: to the AI screens, or to bots and channels where those are switched off. */
export function DesktopWorkspaceNavigation({ sidebar = false }: { sidebar?: boolean }) {
  const wide = useWideWindow()
  const path = usePath()
  const { enabled } = useCloud()

  if (!wide || !sidebar) return null
  if (AI_PLATFORM_ENABLED) return isChatsPath(path) ? <WorkspaceLinks path={path} /> : null
  return enabled ? <CloudShortcuts /> : null
}
