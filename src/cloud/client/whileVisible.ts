import type { AppState } from '../../service/surroundings.ts'

/** "Visible", not "in front": somebody may read beside another window, and in the tray nobody does. */
export type VisibleState = Pick<AppState, 'observe'> & { isVisible(): boolean }

/** Runs now, every so often while the window can be seen, and as soon as it can be seen again. Gives its end. */
export function whileVisible(appState: VisibleState, ms: number, run: () => void): () => void {
  let visible = appState.isVisible()
  const timer = setInterval(() => appState.isVisible() && run(), ms)
  const forget = appState.observe(() => {
    const before = visible
    visible = appState.isVisible()
    if (visible && !before) run()
  })
  run()
  return () => {
    clearInterval(timer)
    forget()
  }
}
