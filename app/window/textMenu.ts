/*
 * Listens for right clicks in the window's page and builds a fresh menu for each, its entries
 * enabled by the flags that came with the click.
 */
import { Menu } from 'electron'
import type { BrowserWindow } from 'electron'
import type { Trust } from '../trust/trust.ts'

/** Gives the text fields of our own page the system's edit menu. */
export function installTextMenu(window: BrowserWindow, trust: Trust) {
  window.webContents.on('context-menu', (_, { isEditable, frame, editFlags }) => {
    // Only the main frame passes as trusted, so a text field in an embedded player gets no menu.
    if (!isEditable || !frame || !trust.isTrustedFrame(frame)) return
    Menu.buildFromTemplate([
      { role: 'undo', enabled: editFlags.canUndo },
      { role: 'redo', enabled: editFlags.canRedo },
      { type: 'separator' },
      { role: 'cut', enabled: editFlags.canCut },
      { role: 'copy', enabled: editFlags.canCopy },
      { role: 'paste', enabled: editFlags.canPaste },
      { type: 'separator' },
      { role: 'selectAll', enabled: editFlags.canSelectAll },
    ]).popup({ window, frame })
  })
}
