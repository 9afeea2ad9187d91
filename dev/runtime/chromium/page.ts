// The one page that the browser keeps: the window of the shell.
import type { Protocol, Session } from './protocol.ts'

export type Page = { session: Session; targetId: string }

export async function firstPage({ browser, session }: Protocol): Promise<Page> {
  const first = Promise.withResolvers<Page>()

  browser.on('Target.attachedToTarget', ({ sessionId, targetInfo: { targetId, type, openerId } }) => {
    const page = { targetId, session: session(sessionId) }
    // The shell decides where links lead, and never opens a second window for them.
    if (openerId) browser.send('Target.closeTarget', { targetId }).catch(() => {})
    else if (type === 'page') first.resolve(page)
    else page.session.send('Runtime.runIfWaitingForDebugger').catch(() => {})
  })
  const attach = { autoAttach: true, waitForDebuggerOnStart: true, flatten: true }
  await browser.send('Target.setAutoAttach', attach)
  return first.promise
}
