import { useWideWindow } from '../../ui/index.ts'
import { isChatsPath, usePath } from '../navigation/index.ts'
import { desktopBridge } from '../storage/index.ts'
import css from './DesktopWindowTitlebar.module.css'

/**
 * Gives a window on macOS something to be dragged by and a place for its own buttons, above screens that have no
 * sidebar. A zoomed page has none either. `modal` is for screens that cover everything, the sidebar too.
 */
export function DesktopWindowTitlebar({ modal = false }: { modal?: boolean }) {
  const wide = useWideWindow()
  const path = usePath()
  if (desktopBridge()?.platform !== 'macos') return null
  if (!modal && wide && isChatsPath(path)) return null
  return <div className={css.titlebar} data-testid="desktop-window-titlebar" />
}
