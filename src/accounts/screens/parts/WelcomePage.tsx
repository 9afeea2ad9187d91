/*
 * Lays its children over the chat wallpaper and adds the desktop window's title bar. It keeps no
 * state of its own: the wallpaper follows the theme from the preferences and is dark for `dark`
 * alone.
 */
import type { ReactNode } from 'react'

import { DesktopWindowTitlebar } from '../../../page/layout/DesktopWindowTitlebar.tsx'
import { usePreferences } from '../../../page/preferences/index.ts'
import { ChatWallpaper } from '../../../ui/brand/ChatWallpaper.tsx'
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
