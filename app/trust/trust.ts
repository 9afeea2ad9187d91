import type { BrowserWindow, IpcMainInvokeEvent, WebContents, WebFrameMain } from 'electron'

export type Trust = ReturnType<typeof createTrust>

/** Who may ask the shell for anything: the main frame of the main window, while it shows our own page. */
export function createTrust({ window }: { window: () => BrowserWindow | undefined }) {
  let localOrigin: string | undefined

  const isTrustedOrigin = (url: string) =>
    localOrigin !== undefined && (url === localOrigin || url.startsWith(`${localOrigin}/`))

  function isOwnPage(page: WebContents | null) {
    const main = window()
    return main !== undefined && !main.isDestroyed() && page === main.webContents
  }

  function isTrustedFrame(frame: WebFrameMain | null | undefined) {
    const main = window()
    if (!main || main.isDestroyed() || !frame) return false
    try {
      return frame === main.webContents.mainFrame && isTrustedOrigin(frame.url)
    } catch {
      return false // the frame has gone
    }
  }

  return {
    /** Until this is called nothing is trusted. */
    trustOrigin: (origin: string) => void (localOrigin = origin),
    isTrustedOrigin,
    isOwnPage,
    isTrustedFrame,
    isTrustedSender: ({ sender, senderFrame }: Pick<IpcMainInvokeEvent, 'sender' | 'senderFrame'>) =>
      isOwnPage(sender) && isTrustedFrame(senderFrame),
  }
}
