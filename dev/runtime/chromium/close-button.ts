// The close button of a visible window. Chromium would end the page; so the page asks to stay, as one with unsaved
// text does, and the shell hears of it instead.
import type { Session } from './protocol.ts'

export async function holdWindow(session: Session, pressed: () => void) {
  let navigating = false
  session.on('Page.frameScheduledNavigation', () => (navigating = true))
  session.on('Page.frameClearedScheduledNavigation', () => (navigating = false))
  session.on('Page.javascriptDialogOpening', ({ type }) => {
    if (type !== 'beforeunload') return
    session.send('Page.handleJavaScriptDialog', { accept: navigating }).catch(() => {})
    if (!navigating) pressed()
  })
  // The browser listens only to a page that the person has used, and this counts as that.
  session.on('Page.loadEventFired', () => {
    session.send('Runtime.evaluate', { expression: '0', userGesture: true }).catch(() => {})
  })
  await session.send('Page.addScriptToEvaluateOnNewDocument', {
    source: `window === top && addEventListener('beforeunload', (event) => event.preventDefault())`,
    worldName: 'talvek-close-button',
  })
}
