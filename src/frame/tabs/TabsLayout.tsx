/*
 * Draws the current tab and keeps those visited before mounted but hidden, each under its path.
 * The tab bar is added only in a narrow window.
 */
import { Activity, useState, type ReactNode } from 'react'
import { useOutlet } from 'react-router'
import { usePath } from '../navigation/index.ts'
import { useWideWindow } from '../ui/index.ts'
import { FloatingTabBar } from './FloatingTabBar.tsx'
import css from './TabsLayout.module.css'

/** Each tab keeps its state while another is shown. */
export function TabsLayout() {
  const path = usePath()
  const tab = useOutlet()
  const wide = useWideWindow()
  // One map for the layout's whole life, filled during render. Setting a known path refreshes its
  // outlet but keeps its position.
  const [visited] = useState(() => new Map<string, ReactNode>())
  visited.set(path, tab)

  return (
    <div className={wide ? css.wide : css.narrow}>
      {[...visited].map(([tabPath, screen]) => (
        <Activity key={tabPath} mode={tabPath === path ? 'visible' : 'hidden'}>
          <div className={css.tab}>{screen}</div>
        </Activity>
      ))}
      {!wide && <FloatingTabBar path={path} />}
    </div>
  )
}
