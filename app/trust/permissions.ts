import type { Session } from 'electron'
import type { Trust } from './trust.ts'

/** What the page may use of the browser's own powers: writing to the clipboard, devices, notices, full screen. */
export function guardPermissions(session: Session, trust: Trust) {
  session.setPermissionCheckHandler((page, permission, origin, { isMainFrame }) => {
    if (!trust.isTrustedOrigin(origin)) return false
    if (permission === 'clipboard-sanitized-write') return isMainFrame && trust.isOwnPage(page)
    return permission === 'media' || permission === 'notifications' || permission === 'fullscreen'
  })

  session.setPermissionRequestHandler((page, permission, answer, { requestingUrl, isMainFrame }) => {
    const own = trust.isTrustedOrigin(requestingUrl) && isMainFrame
    switch (permission) {
      case 'clipboard-sanitized-write':
        return answer(own && trust.isOwnPage(page))
      case 'media':
      case 'notifications':
        return answer(own) // an embedded player must not hear or see through our permission
      case 'fullscreen':
        return answer(trust.isTrustedOrigin(page.getURL())) // embedded players may fill the screen
      default:
        return answer(false)
    }
  })
}
