import { app, nativeImage } from 'electron'
import { besideModules, findIcon } from './profile.ts'

export function applicationIcon() {
  const name = process.platform === 'darwin' ? 'icon-macos.png' : 'icon.ico'
  const icon = nativeImage.createFromPath(findIcon(name, app.isPackaged))
  return icon.isEmpty() ? nativeImage.createFromPath(besideModules('icon.ico')) : icon
}

/** macOS tints its own drawing to suit the menu bar; elsewhere the tray shows the application's icon. */
export function trayIcon() {
  if (process.platform !== 'darwin') return applicationIcon()
  const template = nativeImage.createFromPath(findIcon('trayTemplate.png', app.isPackaged))
  return template.isEmpty() ? applicationIcon().resize({ width: 18, height: 18 }) : template
}
