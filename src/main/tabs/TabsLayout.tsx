import { Activity, lazy, Suspense, useState, type ReactNode } from 'react'
import { hrefOf, Redirect, usePath } from '../../page/navigation/index.ts'
import { useWideWindow } from '../../ui/index.ts'
import css from './TabsLayout.module.css'

const FloatingTabBar = lazy(async () => ({
  default: (await import('./FloatingTabBar.tsx')).FloatingTabBar,
}))

// Without a tab bar there would be no way back from these: a wide window shows them beside the chats.
const panels: Record<string, string | undefined> = {
  '/contacts': 'people',
  '/settings': 'profile',
}

/** Each tab keeps its state while another is shown. */
export function TabsLayout({ children }: { children?: ReactNode }) {
  const path = usePath()
  const wide = useWideWindow()
  const [visited] = useState(() => new Map<string, ReactNode>())
  const panel = wide ? panels[path] : undefined
  if (panel) return <Redirect to={hrefOf('/chats', { panel })} />
  visited.set(path, children)

  return (
    <div className={wide ? css.wide : css.narrow}>
      {[...visited].map(([tabPath, screen]) => (
        <Activity key={tabPath} mode={tabPath === path ? 'visible' : 'hidden'}>
          <div className={css.tab}>{screen}</div>
        </Activity>
      ))}
      <Suspense>{!wide && <FloatingTabBar path={path} />}</Suspense>
    </div>
  )
}
