import { createRequire } from 'node:module'
import { fileURLToPath } from 'node:url'
import type { NotificationAddOn } from './notificationPermissions.ts'

const NAME = 'notification-permissions.node'

/** Undefined when it hasn't been built; Talvek then only can't tell whether its notices are shown. */
export function loadNotificationAddOn(isPackaged: boolean): NotificationAddOn | undefined {
  const built = new URL(`../../app/native/build/Release/${NAME}`, import.meta.url)
  const path = isPackaged ? `${process.resourcesPath}/${NAME}` : fileURLToPath(built)
  try {
    return createRequire(import.meta.url)(path) as NotificationAddOn
  } catch {
    return undefined
  }
}
