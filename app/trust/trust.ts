import type { BrowserWindow, IpcMainInvokeEvent, WebFrameMain } from 'electron'

export type Trust = ReturnType<typeof createTrust>

/** Who may ask the shell for anything: the main frame of the main window, while it shows our own page. */
export function createTrust({ window }: { window: () => BrowserWindow | undefined }) {
  let localOrigin: string | undefined

  const isTrustedOrigin = (url: string) =>
    localOrigin !== undefined && (url === localOrigin || url.startsWith(`${localOrigin}/`))

  return {
    /** Until this is called nothing is trusted. */
    trustOrigin: (origin: string) => void (localOrigin = origin),
    isTrustedOrigin,

    isOwnPage(page: Electron.WebContents | null) {
      const main = window()
      return main !== undefined && !main.isDestroyed() && page === main.webContents
    },

    isTrustedFrame(frame: WebFrameMain | null | undefined) {
      const main = window()
      if (!main || main.isDestroyed() || !frame) return false
      try {
        return frame === main.webContents.mainFrame && isTrustedOrigin(frame.url)
      } catch {
        return false // the frame has gone
      }
    },

    isTrustedSender(event: Pick<IpcMainInvokeEvent, 'sender' | 'senderFrame'>) {
      return this.isOwnPage(event.sender) && this.isTrustedFrame(event.senderFrame)
    },
  }
}
