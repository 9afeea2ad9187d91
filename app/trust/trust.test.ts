/*
 * Checks which senders and which permission requests are accepted, using plain objects in place of
 * Electron's. All tests share one trust object and one changeable main frame, so the first test
 * must run before any origin is set and must put the frame's address back.
 */
import type { BrowserWindow, Session } from 'electron'
import { expect, test } from 'vitest'
import { guardPermissions } from './permissions.ts'
import { createTrust } from './trust.ts'

const ORIGIN = 'http://127.0.0.1:2000'

function createFrame(url: string) {
  return { url }
}
const mainFrame = createFrame(`${ORIGIN}/chats`)
const webContents = { mainFrame, getURL: () => mainFrame.url }
const window = { webContents, isDestroyed: () => false }

const trust = createTrust({ window: () => window as unknown as BrowserWindow })
const trusts = (sender: object, senderFrame: object | null) =>
  trust.isTrustedSender({ sender, senderFrame } as Parameters<typeof trust.isTrustedSender>[0])

test('only the main frame of the main window is heard, and only on our own page', () => {
  expect(trusts(webContents, mainFrame)).toBe(false) // no page is served yet
  trust.trustOrigin(ORIGIN)
  expect(trusts(webContents, mainFrame)).toBe(true)
  // The frame is right but the sender is another object: pages are compared by identity, not by
  // content.
  expect(trusts({ mainFrame }, mainFrame)).toBe(false)
  expect(trusts(webContents, createFrame(`${ORIGIN}/embedded`))).toBe(false)
  expect(trusts(webContents, null)).toBe(false)

  // The first two begin with the origin's text, yet the next character is not a slash: `0` makes
  // it port 20000, and `@` turns the origin into a login for another host.
  for (const url of [
    `${ORIGIN}0/`,
    `${ORIGIN}@evil.example/`,
    'http://127.0.0.1/',
    'https://evil.example/',
  ]) {
    mainFrame.url = url
    expect(trusts(webContents, mainFrame), url).toBe(false)
  }
  // The fullscreen row below reads this address through `getURL`, and would be refused if a
  // foreign one were left here.
  mainFrame.url = `${ORIGIN}/chats`
})

test.each([
  // permission, who asks, from the main frame, allowed
  ['media', `${ORIGIN}/`, true, true],
  ['media', 'https://player.example/', false, false],
  ['media', 'about:srcdoc', false, false],
  ['notifications', `${ORIGIN}/`, true, true],
  ['clipboard-sanitized-write', `${ORIGIN}/`, true, true],
  ['clipboard-sanitized-write', `${ORIGIN}/`, false, false],
  ['fullscreen', 'https://player.example/', false, true],
  ['geolocation', `${ORIGIN}/`, true, false],
  ['clipboard-read', `${ORIGIN}/`, true, false],
])('%s for %s (main frame: %s): %s', async (permission, requestingUrl, isMainFrame, allowed) => {
  trust.trustOrigin(ORIGIN)
  const answer = await new Promise((resolve) => {
    const session = {
      setPermissionCheckHandler() {},
      // Calls the handler as soon as it is registered, with `resolve` as its callback, so the
      // promise yields the decision.
      setPermissionRequestHandler: (ask: (...args: unknown[]) => void) =>
        ask(webContents, permission, resolve, { requestingUrl, isMainFrame }),
    }
    guardPermissions(session as unknown as Session, trust)
  })
  expect(answer).toBe(allowed)
})
