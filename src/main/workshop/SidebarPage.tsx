/*
 * Runs the desktop sidebar on sample chats, over the wallpaper it is seen against. A route
 * parameter chooses the list; the panel, the open chat and the search text are kept here and
 * returned to the sidebar as props after its callbacks change them.
 */
import { startTransition, useCallback, useMemo, useState } from 'react'
import type { DesktopPanel } from '../../page/layout/DesktopSidebarNavigation.tsx'
import { useScreenParams } from '../../page/navigation/index.ts'
import { usePreferences } from '../../page/preferences/index.ts'
import { ChatWallpaper } from '../../ui/brand/ChatWallpaper.tsx'
import { DesktopConversationSidebar } from '../workspace/DesktopConversationSidebar.tsx'
import { manyChats, me, sampleChats } from './sampleChats.ts'
import css from './SidebarPage.module.css'

/** The sidebar with chats in it; `?chats=5000` fills it. */
export default function SidebarPage() {
  const { theme } = usePreferences()
  // Without the parameter this is NaN, which is falsy like 0, so the short sample list is used.
  const count = Number(useScreenParams().chats)
  // Kept between renders, so typing in the search doesn't generate thousands of chats again.
  const chats = useMemo(() => (count ? manyChats(count) : sampleChats), [count])
  const [panel, setPanel] = useState<DesktopPanel>('chats')
  // Starts on the second chat; with `?chats=1` there may be none, and nothing is open.
  const [open, setOpen] = useState(chats[1]?.id)
  const [query, setQuery] = useState('')

  return (
    <div className={css.window}>
      <ChatWallpaper dark={theme === 'dark'} desktopTint />
      <DesktopConversationSidebar
        panel={panel}
        onPanelChange={(next) => startTransition(() => setPanel(next))}
        conversations={chats}
        currentConversationId={open}
        currentUserId={me}
        onOpen={useCallback((id: string) => setOpen(id), [])}
        query={query}
        onQueryChange={setQuery}
      />
    </div>
  )
}
