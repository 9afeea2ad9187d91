import { useCloud } from '../../../cloud/index.ts'
import { AI_PLATFORM_ENABLED, isChatsPath, usePath } from '../../../page/navigation/index.ts'
import { useWideWindow } from '../../../ui/index.ts'
import { later } from '../../../ui/later.tsx'
import { shortcutsHeight } from './shortcutsHeight.ts'
import { WorkspaceLinks } from './WorkspaceLinks.tsx'

const Room = () => <div style={{ flex: 'none', height: shortcutsHeight() }} />
const CloudShortcuts = later(async () => (await import('./CloudShortcuts.tsx')).CloudShortcuts, Room)

/** The ways out of the chats: to the AI screens, or to bots and channels where those are switched off. */
export function DesktopWorkspaceNavigation({ sidebar = false }: { sidebar?: boolean }) {
  const wide = useWideWindow()
  const path = usePath()
  const { enabled, waiting } = useCloud()

  if (!wide || !sidebar) return null
  if (AI_PLATFORM_ENABLED) return isChatsPath(path) ? <WorkspaceLinks path={path} /> : null
  if (waiting) return <Room />
  return enabled ? <CloudShortcuts /> : null
}
