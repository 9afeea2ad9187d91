import { BrowserWindow, shell } from 'electron'
import type { NativeImage } from 'electron'
import { channels } from '../../src/lib/bridge.ts'
import { APP_ID } from '../start/profile.ts'
import type { Trust } from '../trust/trust.ts'
import { watchPresses } from './presses.ts'
import { installTextMenu } from './textMenu.ts'
import { installVideoEmbeds } from './videoEmbeds.ts'

/** Opens the one window on our own page, and answers when that has loaded. */
export async function openMainWindow(options: {
  url: string
  bridge: string
  icon: NativeImage
  trust: Trust
  /** Called before the page loads: from then on it may ask for things. */
  onCreated: (window: BrowserWindow) => void
  onFocus: () => void
  /** Brings the window back from wherever it is. */
  show: () => void
  isQuitting: () => boolean
}) {
  const { trust } = options
  const window = new BrowserWindow({
    width: 1240,
    height: 820,
    minWidth: 900,
    minHeight: 620,
    show: false,
    title: 'Talvek',
    backgroundColor: '#fff',
    autoHideMenuBar: true,
    ...(process.platform === 'darwin'
      ? {
          titleBarStyle: 'hidden',
          trafficLightPosition: { x: 14, y: 22 },
          vibrancy: 'sidebar',
          visualEffectState: 'active',
        }
      : { icon: options.icon }),
    webPreferences: {
      preload: options.bridge,
      contextIsolation: true,
      nodeIntegration: false,
      sandbox: true,
      backgroundThrottling: false, // messages and calls go on while the window is hidden
    },
  })
  const page = window.webContents
  options.onCreated(window)
  window.setContentProtection(false)
  installVideoEmbeds(page, APP_ID)
  installTextMenu(window, trust)

  window.once('ready-to-show', () => window.show())
  window.on('focus', options.onFocus)
  window.on('close', (event) => {
    if (options.isQuitting()) return
    event.preventDefault()
    if (process.platform !== 'darwin' || !window.isFullScreen()) return window.hide()
    window.once('leave-full-screen', () => window.hide()) // hidden at once, it would leave a black screen
    window.setFullScreen(false)
  })
  // The browser doesn't tell a page that never sleeps whether anybody can see it.
  const tell = (isShown: boolean) => () => {
    if (!page.isDestroyed()) page.send(channels.windowShown, isShown)
  }
  window.on('show', tell(true))
  window.on('restore', tell(true))
  window.on('hide', tell(false))
  window.on('minimize', tell(false))

  page.on('did-change-theme-color', (_, color) => color && window.setBackgroundColor(color))

  const presses = watchPresses(page)
  function openOutside(url: string) {
    if (/^https:\/\//i.test(url) && presses.allowOne()) shell.openExternal(url).catch(() => {})
  }
  page.setWindowOpenHandler(({ url }) => {
    // A page can't show its own window. It opens its own address instead, as after a press on a notice.
    if (trust.isTrustedOrigin(url)) options.show()
    else openOutside(url)
    return { action: 'deny' }
  })
  page.on('will-navigate', (event, url) => {
    if (trust.isTrustedOrigin(url)) return
    event.preventDefault()
    openOutside(url)
  })

  await window.loadURL(options.url)
  return window
}
