import type { ReactNode } from 'react'
import { Mark } from '../../ui/brand/Mark.tsx'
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
  /** Buttons at the right end. */
  children?: ReactNode
}

export const SidebarHeading = ({ title, hint, children }: HeadingProps) => (
  <div className={css.heading} data-testid="desktop-sidebar-heading">
    {/* On macOS the window's own buttons stand there. */}
    {desktopBridge()?.platform === 'macos' ? <span /> : <Mark className={css.mark} />}
    <h1>{title}</h1>
    <div className={css.actions}>{children}</div>
    {hint && <p>{hint}</p>}
  </div>
)
