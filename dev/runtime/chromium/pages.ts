// The pages of the browser, of which the shell's window is the only one that stays.
import type { Protocol, Session } from './protocol.ts'

export type Page = { session: Session; targetId: string }

export async function openPages({ browser, session }: Protocol) {
  const first = Promise.withResolvers<Page>()
  const made = new Map<string, PromiseWithResolvers<Page>>()

  const arrival = (targetId: string) => {
    let page = made.get(targetId)
    if (!page) made.set(targetId, (page = Promise.withResolvers()))
    return page
  }

  browser.on('Target.attachedToTarget', ({ sessionId, targetInfo }) => {
    const { targetId, type, openerId } = targetInfo
    const page = { targetId, session: session(sessionId) }
    // The shell decides where links lead, and never opens a second window for them.
    if (openerId) return void browser.send('Target.closeTarget', { targetId }).catch(() => {})
    if (type !== 'page') return void page.session.send('Runtime.runIfWaitingForDebugger').catch(() => {})
    arrival(targetId).resolve(page)
    first.resolve(page)
  })
  await browser.send('Target.setAutoAttach', {
    autoAttach: true,
    waitForDebuggerOnStart: true,
    flatten: true,
  })

  async function create() {
    const { targetId } = await browser.send('Target.createTarget', { url: 'about:blank', newWindow: true })
    const page = await arrival(targetId).promise
    await page.session.send('Runtime.runIfWaitingForDebugger')
    return page
  }

  let used = false
  return {
    /** The page that came with the browser, then new ones. */
    openPage() {
      if (used) return create()
      used = true
      return first.promise
    },
  }
}
