import type { ReactNode } from 'react'
import { moveIntoList } from '../../ui/index.ts'
import { desktopBridge } from '../storage/index.ts'
import type { DesktopPanel } from './DesktopSidebarNavigation.tsx'
import { DesktopSidebarNavigation } from './DesktopSidebarNavigation.tsx'
import css from './Sidebar.module.css'

type Props = { panel: DesktopPanel; onPanelChange: (panel: DesktopPanel) => void; children: ReactNode }

/** The left column of a wide window, with the dock at its foot. */
export function Sidebar({ panel, onPanelChange, children }: Props) {
  return (
    <aside className={css.sidebar} data-testid="desktop-conversation-sidebar" onKeyDown={moveIntoList}>
      {children}
      <DesktopSidebarNavigation active={panel} onSelect={onPanelChange} />
    </aside>
  )
}

/** What stays in place above a list. */
export const SidebarTop = ({ children }: { children: ReactNode }) => (
  <header className={css.top}>{children}</header>
)

type HeadingProps = {
  title: string
  hint?: string
  /** A button at the right end. */
  children?: ReactNode
}

export const SidebarHeading = ({ title, hint, children }: HeadingProps) => (
  <div className={css.heading} data-testid="desktop-sidebar-heading">
    {desktopBridge()?.platform === 'macos' ? <span /> : <Mark />}
    <h1>{title}</h1>
    {children}
    {hint && <p>{hint}</p>}
  </div>
)

// On macOS the window's own buttons stand there.
const Mark = () => (
  <svg viewBox="0 0 24 24" className={css.mark} role="img" aria-label="Talvek">
    <path d="M4 1H7A8 8 0 0 1 15 9V20A3 3 0 0 1 9 20V9A2 2 0 0 0 7 7H4A3 3 0 0 1 4 1Z" />
    <path d="M13.84 1H20A3 3 0 0 1 20 7H17.04A.3 .3 0 0 1 16.75 6.77A10 10 0 0 0 13.64 1.52A.3 .3 0 0 1 13.84 1Z" />
  </svg>
)
