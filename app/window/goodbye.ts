import { setTimeout as delay } from 'node:timers/promises'
import type { App, WebContents } from 'electron'
import { SAY_GOODBYE } from '../../src/lib/bridge.ts'

const PATIENCE_MS = 1000

/**
 * Whoever quits during a call is not left ringing or listened for: the page tells the others first. One that has
 * nothing going on isn't asked, and one that doesn't answer holds nobody up.
 */
export function waitForGoodbye({
  app,
  page,
  isBusy,
}: {
  app: Pick<App, 'on' | 'quit'>
  page: () => WebContents | undefined
  isBusy: () => boolean
}) {
  let goodbye: Promise<void> | undefined
  let isOver = false

  async function say(to: WebContents) {
    await Promise.race([to.executeJavaScript(`globalThis.${SAY_GOODBYE}?.()`), delay(PATIENCE_MS)]).catch(
      () => {},
    )
    isOver = true
    app.quit()
  }

  app.on('before-quit', (event) => {
    const asked = page()
    if (isOver || !asked || !isBusy()) return
    event.preventDefault()
    goodbye ??= say(asked)
  })
}
