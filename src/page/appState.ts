export type AppStateChange = 'active' | 'inactive' | 'focus' | 'online'

/** Somebody looks at the window. */
const isForeground = () => document.visibilityState === 'visible' && document.hasFocus()

// Hidden in the tray the page runs on. Only a system that freezes it takes it out of action.
let frozen = false

/** What goes on with the window and the machine around it. */
export const appState = {
  isActive: () => !frozen,
  isForeground,
  observe(listener: (change: AppStateChange) => void): () => void {
    const watching = new AbortController()
    const { signal } = watching
    const tell = (change: AppStateChange) => () => listener(change)
    window.addEventListener('focus', tell('focus'), { signal })
    window.addEventListener('blur', tell('focus'), { signal })
    window.addEventListener('online', tell('online'), { signal })
    document.addEventListener('visibilitychange', tell('focus'), { signal })
    document.addEventListener('freeze', tell('inactive'), { signal })
    document.addEventListener('resume', tell('active'), { signal })
    return () => watching.abort()
  },
}

if (typeof document !== 'undefined') {
  document.addEventListener('freeze', () => (frozen = true), { capture: true })
  document.addEventListener('resume', () => (frozen = false), { capture: true })
}
