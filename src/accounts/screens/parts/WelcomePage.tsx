import type { ReactNode } from 'react'

import { ChatWallpaper } from '../../../chat/ChatWallpaper.tsx'
import { usePreferences } from '../../../frame/preferences/index.ts'
import { DesktopWindowTitlebar } from '../../../frame/workspace/index.ts'
import css from './WelcomePage.module.css'

/** The ground of all that comes before the first chat. */
export function WelcomePage({ children }: { children: ReactNode }) {
  const { theme } = usePreferences()
  return (
    <div className={css.page}>
      <ChatWallpaper dark={theme === 'dark'} desktopTint />
      <div className={css.scroll}>{children}</div>
      <div className={css.titlebar}>
        <DesktopWindowTitlebar modal />
      </div>
    </div>
  )
}
