/*
 * Binds each channel the page may call to the part that does the work: secrets, updates, cache,
 * media, calls and notices. Every binding goes through `answer`, paired with a harmless reply for
 * callers that are not trusted. The parts share one cache lookup, one way of asking questions and
 * the window getter. What comes back is the notices part, or undefined where there is none.
 */
import { app, dialog, protocol, safeStorage, shell, systemPreferences } from 'electron'
import type { BrowserWindow, MessageBoxOptions } from 'electron'
import { channels } from '../../src/lib/bridge.ts'
import { answerCacheRequest, denyCacheRequest } from '../cache/channel.ts'
import { startCache } from '../cache/index.ts'
import { createCallPermissions } from '../consent/callPermissions.ts'
import { loadNotificationAddOn } from '../consent/notificationAddOn.ts'
import { createNotificationPermissions } from '../consent/notificationPermissions.ts'
import { createMediaSaver } from '../media/save.ts'
import { createMediaHandler } from '../media/scheme.ts'
import { createSecureStore } from '../secrets/secureStore.ts'
import type { AnswerCall } from '../trust/calls.ts'
import type { Trust } from '../trust/trust.ts'
import type { Updates } from '../window/updates.ts'

const nothing = () => {}

/** Everything that the page may ask for. It must all answer before the page loads. */
export function registerServices(options: {
  answer: AnswerCall
  trust: Trust
  updates: Updates
  userData: string
  cacheWorker: URL
  selfCheck: boolean
  window: () => BrowserWindow | undefined
  isQuitting: () => boolean
  onNotificationsChange: () => void
}) {
  const { answer, trust, updates, userData, selfCheck } = options

  const secrets = createSecureStore({ file: `${userData}/secure-store.json`, encryption: safeStorage })
  // An untrusted caller gets null, the same answer as for a secret that was never stored.
  answer<string | null>(
    channels.secureGet,
    () => null,
    (_, key) => secrets.get(key),
  )
  answer(channels.secureSet, nothing, (_, key, value) => secrets.set(key, value))
  answer(channels.secureRemove, nothing, (_, key) => secrets.remove(key))

  // Anything but a boolean is ignored and leaves the former state standing.
  answer(channels.updateBusy, nothing, (_, busy) => {
    // A call that ends because of the quit was still running when it began: that quit installs nothing.
    if (typeof busy === 'boolean' && !options.isQuitting()) updates.setBusy(busy)
  })

  const cache = startCache({ directory: userData, worker: options.cacheWorker })
  // Quitting doesn't wait for this promise; `void` marks that as intended.
  app.on('will-quit', () => void cache.stop())
  answer<unknown>(channels.cache, denyCacheRequest, (_, request) => answerCacheRequest(cache, request))
  // Handed on without its object to the media scheme and the saver, so it must not count on `this`
  // being the cache.
  const { resolve } = cache
  protocol.handle('ruvo-media', createMediaHandler({ resolve, isTrustedOrigin: trust.isTrustedOrigin }))

  /** Without a window nobody can answer, which counts as the second button. */
  async function ask(question: MessageBoxOptions) {
    // Fetched anew for each question, since the window may not exist yet when the services are
    // registered.
    const window = options.window()
    return window ? (await dialog.showMessageBox(window, question)).response : 1
  }
  const openSettings = (address: string) => shell.openExternal(address)

  // Stays undefined on other systems and during a self-check, so whoever uses it must allow for
  // that.
  const notifications =
    process.platform === 'darwin' && !selfCheck
      ? createNotificationPermissions({
          addOn: loadNotificationAddOn(app.isPackaged),
          ask,
          openSettings,
          onChange: options.onNotificationsChange,
        })
      : undefined

  const calls = createCallPermissions({
    platform: process.platform,
    media: systemPreferences,
    ask,
    openSettings,
    // Where there is no notices part, the optional call yields undefined and setup simply goes on.
    beforeSetup: async () => notifications?.check(),
    unattended: selfCheck,
  })
  answer(channels.callPermissions, () => false, calls.request)
  answer(channels.setupPermissions, () => false, calls.setup)

  const save = createMediaSaver({
    resolve,
    // Without a window the answer looks like a dialog that somebody cancelled.
    async showSaveDialog(question) {
      const window = options.window()
      return window ? dialog.showSaveDialog(window, question) : { canceled: true, filePath: '' }
    },
  })
  answer(channels.saveMedia, () => 'failed', save)

  return { notifications }
}
