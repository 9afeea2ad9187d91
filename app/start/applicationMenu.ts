import { Menu } from 'electron'

/** macOS shows a menu bar and takes the usual keys from it; other systems get none. */
export function setApplicationMenu(platform: NodeJS.Platform) {
  Menu.setApplicationMenu(platform === 'darwin' ? macosMenu() : null)
}

const macosMenu = () =>
  Menu.buildFromTemplate([
    {
      label: 'Talvek',
      submenu: [
        { role: 'about', label: 'О Talvek' },
        { type: 'separator' },
        { role: 'services' },
        { type: 'separator' },
        { role: 'hide', label: 'Скрыть Talvek' },
        { role: 'hideOthers' },
        { role: 'unhide' },
        { type: 'separator' },
        { role: 'quit', label: 'Завершить Talvek' },
      ],
    },
    { role: 'editMenu' },
    { role: 'viewMenu' },
    {
      role: 'windowMenu',
      // The system's own has no way to close, and ⌘W would do nothing.
      submenu: [
        { role: 'close' },
        { role: 'minimize' },
        { role: 'zoom' },
        { type: 'separator' },
        { role: 'front' },
      ],
    },
  ])
