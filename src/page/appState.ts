import { WINDOW_HIDDEN } from '../lib/bridge.ts'

/** "focus": what is visible, or in the foreground, may be so no longer. */
export type AppStateChange = 'active' | 'inactive' | 'focus' | 'online'

// Hidden in the tray the page runs on. Only a system that freezes it takes it out of action.
let frozen = false

/** The window is on the screen, be it beside another one. The shell tells of it: to the browser it always is. */
const isVisible = () =>
  !frozen && document.visibilityState === 'visible' && !document.documentElement.hasAttribute(WINDOW_HIDDEN)

/** What goes on with the window and the machine around it. */
export const appState = {
  isActive: () => !frozen,
  isVisible,
  /** Somebody works in the window. */
  isForeground: () => isVisible() && document.hasFocus(),
  observe(listener: (change: AppStateChange) => void): () => void {
    const watching = new AbortController()
    const { signal } = watching
    const tell = (change: AppStateChange) => () => listener(change)
    window.addEventListener('focus', tell('focus'), { signal })
    window.addEventListener('blur', tell('focus'), { signal })
    window.addEventListener('online', tell('online'), { signal })
    document.addEventListener('visibilitychange', tell('focus'), { signal })
    document.addEventListener(WINDOW_HIDDEN, tell('focus'), { signal })
    document.addEventListener('freeze', tell('inactive'), { signal })
    document.addEventListener('resume', tell('active'), { signal })
    return () => watching.abort()
  },
}

if (typeof document !== 'undefined') {
  document.addEventListener('freeze', () => (frozen = true), { capture: true })
  document.addEventListener('resume', () => (frozen = false), { capture: true })
}
