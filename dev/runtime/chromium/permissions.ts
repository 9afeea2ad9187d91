// Settles with the browser what the page and the frames in it may use. The browser asks nobody later, so the shell is
// asked before the page opens.
import type { BrowserSession } from '../electron/session.ts'
import type { Chromium } from './process.ts'

/** The browser's names, and what the shell knows them by. */
const permissions = {
  camera: 'media',
  microphone: 'media',
  notifications: 'notifications',
  'clipboard-write': 'clipboard-sanitized-write',
  'clipboard-read': 'clipboard-read',
  geolocation: 'geolocation',
}

export type Permissions = ReturnType<typeof createPermissions>

export function createPermissions({
  browserSession,
  page,
}: {
  browserSession: BrowserSession
  page: object
}) {
  return {
    async settle({ browser }: Chromium, url: string) {
      const { origin } = new URL(url)
      await Promise.all(
        Object.entries(permissions).map(([name, permission]) => {
          const setting = browserSession.isPermitted(page, permission, url, true) ? 'granted' : 'denied'
          return browser.send('Browser.setPermission', { origin, permission: { name }, setting })
        }),
      )
    },

    /** The header by which a page keeps from strangers' frames what they would otherwise inherit from it. */
    policy: () =>
      browserSession.isPermitted(page, 'media', 'https://stranger.invalid/', false)
        ? ''
        : 'camera=(self), microphone=(self)',
  }
}
