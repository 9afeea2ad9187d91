// Runs before the page, between it and the shell. The page sees one object, `ruvoDesktop`, and nothing else.
import { contextBridge, ipcRenderer } from 'electron'
import type { IpcRendererEvent } from 'electron'
import { channels, LAUNCH_OVERLAY_ID, WINDOW_HIDDEN } from '../src/lib/bridge.ts'
import type { DesktopBridge } from '../src/lib/bridge.ts'

/**
 * Set by the first `ready` call, so that a repeated call schedules no second removal.
 */
let lifted = false

const bridge: DesktopBridge = {
  platform: process.platform === 'darwin' ? 'macos' : 'windows',

  ready() {
    if (lifted) return
    lifted = true
    // The second frame is the first that surely shows what the page has drawn.
    void document.fonts.ready.then(() =>
      requestAnimationFrame(() =>
        requestAnimationFrame(() => document.getElementById(LAUNCH_OVERLAY_ID)?.remove()),
      ),
    )
  },

  takeCloudLink: () => ipcRenderer.invoke(channels.takeCloudLink),
  onCloudLink(callback) {
    // Drops the event object, which carries `sender`, and hands on nothing but a string; any other
    // value is ignored.
    const listener = (_: IpcRendererEvent, path: unknown) => {
      if (typeof path === 'string') callback(path)
    }
    ipcRenderer.on(channels.cloudLink, listener)
    // Must name the same `listener` that went to `on`; with `callback` nothing would match and the
    // subscription would stay. `void` keeps the emitter that `removeListener` returns from
    // reaching the page.
    return () => void ipcRenderer.removeListener(channels.cloudLink, listener)
  },
  requestCallPermissions: (kind) => ipcRenderer.invoke(channels.callPermissions, kind),
  setupPermissions: () => ipcRenderer.invoke(channels.setupPermissions),
  saveMedia: (payload) => ipcRenderer.invoke(channels.saveMedia, payload),
  cache: (request) => ipcRenderer.invoke(channels.cache, request),
  setUpdateBusy: (busy) => ipcRenderer.invoke(channels.updateBusy, busy),
  secureGet: (key) => ipcRenderer.invoke(channels.secureGet, key),
  secureSet: (key, value) => ipcRenderer.invoke(channels.secureSet, key, value),
  secureRemove: (key) => ipcRenderer.invoke(channels.secureRemove, key),
}

// The attribute changes before the event goes out, so a handler that reads it sees the new state:
// `isShown` false sets it, true takes it away. The event itself says only that something changed.
ipcRenderer.on(channels.windowShown, (_, isShown: boolean) => {
  document.documentElement.toggleAttribute(WINDOW_HIDDEN, !isShown)
  document.dispatchEvent(new Event(WINDOW_HIDDEN))
})

contextBridge.exposeInMainWorld('ruvoDesktop', bridge)
