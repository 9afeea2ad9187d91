// The privileged process, from its name to its end.
import { readFile } from 'node:fs/promises'
import { app, ipcMain, Notification, protocol, session } from 'electron'
import type { BrowserWindow } from 'electron'
import { installCloudLinks } from './links/cloudLinks.ts'
import { servePage } from './page/index.ts'
import { setApplicationMenu } from './start/applicationMenu.ts'
import { applicationIcon, trayIcon } from './start/icons.ts'
import { APP_ID, besideModules, findIcon, findWebRoot, settleProfile } from './start/profile.ts'
import { runSelfCheck } from './start/selfCheck.ts'
import { registerServices } from './start/services.ts'
import { createCalls } from './trust/calls.ts'
import { guardPermissions } from './trust/permissions.ts'
import { createTrust } from './trust/trust.ts'
import { waitForGoodbye } from './window/goodbye.ts'
import { openMainWindow } from './window/mainWindow.ts'
import { createTray } from './window/tray.ts'
import { createUpdates } from './window/updates.ts'

// Until `whenReady` the order matters: the name decides about the keys of secure storage, the data folder
// about the one running instance, and schemes can't be added later.
app.setName('Talvek')
protocol.registerSchemesAsPrivileged([
  {
    scheme: 'ruvo-media',
    privileges: { standard: true, secure: true, supportFetchAPI: true, corsEnabled: true, stream: true },
  },
])

const { platform } = process
const selfCheck = process.env.RUVO_DESKTOP_SMOKE === '1'
let mainWindow: BrowserWindow | undefined
let tray: ReturnType<typeof createTray> | undefined
/**
 * Set by 'before-quit' and by the updates, read by the window, the services and `fail`. It is
 * handed on as a function, since a copied value would stay false.
 */
let isQuitting = false

/**
 * A function, because no window exists yet and a later one may take the place of the first.
 */
const trust = createTrust({ window: () => mainWindow })
const answer = createCalls({ ipcMain, trust })
const acceptLink = installCloudLinks({
  app,
  answer,
  webDomain: import.meta.env.VITE_TALVEK_WEB_DOMAIN ?? 'talvek.invalid',
  // Without a window nothing is sent; the link stays pending until the page asks for it.
  page: () => mainWindow?.webContents,
  showWindow,
})

app.setAppUserModelId(APP_ID)
const userData = settleProfile(app, { selfCheck })
app.commandLine.appendSwitch('autoplay-policy', 'no-user-gesture-required') // ring tones play unasked

if (app.requestSingleInstanceLock()) {
  app.on('second-instance', (_, args) => {
    // All arguments go through, also paths and switches: `acceptLink` ignores what isn't exactly a
    // link.
    args.forEach(acceptLink)
    showWindow()
  })
  app.on('window-all-closed', () => app.quit())
  app.on('before-quit', () => (isQuitting = true))
  app.whenReady().then(start).catch(fail)
} else {
  app.quit() // the running instance has our arguments
}

async function start() {
  if (app.isPackaged) app.setAsDefaultProtocolClient('talvek')
  // A link that started the application is among its own arguments. There is no window yet, so the
  // route waits and `showWindow` does nothing.
  process.argv.forEach(acceptLink)
  app.setAboutPanelOptions({ applicationName: 'Talvek' })
  setApplicationMenu(platform)

  const updates = createUpdates({
    // The tray is created further down, so a change before that has nothing to refresh.
    onChange: () => tray?.refresh(),
    notify: (notice) => Notification.isSupported() && new Notification(notice).show(),
    setQuitting: (value) => (isQuitting = value),
  })
  const { notifications } = registerServices({
    answer,
    trust,
    updates,
    userData,
    cacheWorker: await workerAddress(besideModules('cache-worker.js')),
    selfCheck,
    window: () => mainWindow,
    isQuitting: () => isQuitting,
    onNotificationsChange: () => tray?.refresh(),
  })

  const server = await servePage({
    webRoot: findWebRoot(app.isPackaged),
    userData,
    platform,
    icon: await readFile(findIcon('icon-macos.png', app.isPackaged)).catch(() => undefined),
  })
  app.on('before-quit', server.close)
  // The origin is known only once the server runs, and it has to be trusted before a window loads
  // it.
  trust.trustOrigin(server.origin)
  guardPermissions(session.defaultSession, trust)

  const icon = applicationIcon()
  if (platform === 'darwin') app.dock?.setIcon(icon)
  tray = createTray({
    image: trayIcon(),
    // Put together anew at each call, so a refresh shows the present state of updates and notices.
    // Without `notifications` the label is undefined.
    state: () => ({ ...updates.state(), notifications: notifications?.label() }),
    actions: {
      showWindow,
      checkNotifications: () => void notifications?.check(true),
      checkForUpdates: () => void updates.check(),
      restartToUpdate: () => updates.restart(),
      quit: () => app.quit(),
    },
  })

  const openWindow = () =>
    openMainWindow({
      url: server.origin,
      bridge: besideModules('bridge.cjs'),
      icon,
      trust,
      isQuitting: () => isQuitting,
      show: showWindow,
      onFocus: () => void notifications?.check(),
      onCreated(window) {
        // Stored from the callback and not from the finished promise, so that `trust` and the
        // links can find the window while `openMainWindow` is still at work.
        mainWindow = window
        // Without this, 'activate' would try to show a window that has been destroyed and not open
        // a new one.
        window.on('closed', () => (mainWindow = undefined))
      },
    })
  // `start` has long returned by then, so its `catch` doesn't cover this window and it needs its
  // own.
  app.on('activate', () => (mainWindow ? showWindow() : openWindow().catch(fail)))

  const window = await openWindow()
  // The self-check ends here, before any question about notices and before updates are set up.
  if (selfCheck) {
    await runSelfCheck(window, process.env)
    app.quit()
    return
  }
  waitForGoodbye({ app, page: () => mainWindow?.webContents, isBusy: () => updates.state().busy })
  void notifications?.check()
  // Imported only here, so a run that isn't packaged doesn't load the updater at all.
  if (app.isPackaged) updates.configure((await import('electron-updater')).default.autoUpdater)
}

function showWindow() {
  // Happens when a link or a second instance comes before the first window or after the last one.
  if (!mainWindow) return
  if (mainWindow.isMinimized()) mainWindow.restore()
  mainWindow.show()
  mainWindow.focus()
}

/** The worker's code in an address: a thread of its own may not see into the archive of a packaged application. */
async function workerAddress(file: string) {
  // The address holds the whole code, and relative imports can't be resolved from a `data:`
  // address. The worker file therefore has to be a single bundle.
  return new URL(`data:text/javascript;base64,${await readFile(file, 'base64')}`)
}

/** Better no window than one that is half there. */
function fail(error: unknown) {
  // Quitting in the middle of the start can make its steps fail; that is neither logged nor
  // answered with a second `quit`.
  if (isQuitting) return // somebody broke the start off
  console.error(error)
  app.quit()
}
