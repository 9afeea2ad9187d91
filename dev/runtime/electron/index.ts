// What `import … from 'electron'` gives to the shell where Electron's binary is missing: the calls that it uses.
import { openLoopback } from '../chromium/loopback.ts'
import { createParcels } from '../chromium/parcels.ts'
import { createApplication } from './application.ts'
import { openControl } from './control.ts'
import { nativeImage } from './image.ts'
import { createMenus } from './menu.ts'
import { createMessages } from './messages.ts'
import { createNotices } from './notices.ts'
import { createSession } from './session.ts'
import { createDialog, createSafeStorage, createShell } from './system.ts'
import { createBrowserWindow } from './window.ts'

/**
 * There is one control, one loopback and one application for the whole process. Menus, notices,
 * dialogs and windows must register their answers with this same control, because a question that
 * arrives there finds only the answers in its own map.
 */
const control = openControl()
const loopback = openLoopback()
const application = createApplication({ control, loopback })
const browserSession = createSession({ loopback })
const messages = createMessages()
const notices = createNotices({ control })

export const { app } = application
export const { ipcMain } = messages
export const { session, protocol } = browserSession
export const { Notification } = notices
export const { Menu, Tray } = createMenus({ control })
/**
 * The window receives the same `browserSession`, `messages` and `notices` whose public halves are
 * exported above, so it works with the handlers that the shell sets there.
 */
export const BrowserWindow = createBrowserWindow({
  application,
  browserSession,
  control,
  messages,
  notices,
  parcels: createParcels({ loopback }),
})
export const dialog = createDialog({ control })
export const shell = createShell({ control })
/**
 * The directory is asked for when a key is first needed, not while this module loads.
 */
export const safeStorage = createSafeStorage({ userData: () => app.getPath('userData') })
export const systemPreferences = {} // asked on macOS only
export { nativeImage }
