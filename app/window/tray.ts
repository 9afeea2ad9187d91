/*
 * Puts an icon in the tray whose menu is computed from the current state. `trayMenu` turns state
 * into a template, and `refresh` reads the state again and replaces the whole menu, so changes
 * show only after it is called.
 */
import { Menu, Tray } from 'electron'
import type { MenuItemConstructorOptions, NativeImage } from 'electron'
import type { Updates } from './updates.ts'

type TrayState = ReturnType<Updates['state']> & {
  /** The line about notices, where the system tells of them. */
  notifications: string | undefined
}

type TrayActions = {
  showWindow: () => void
  checkNotifications: () => void
  checkForUpdates: () => void
  restartToUpdate: () => void
  quit: () => void
}

function trayMenu(state: TrayState, actions: TrayActions): MenuItemConstructorOptions[] {
  const items: MenuItemConstructorOptions[] = [{ label: 'Открыть Talvek', click: actions.showWindow }]
  // With no text there is no line at all, rather than a disabled one.
  if (state.notifications) items.push({ label: state.notifications, click: actions.checkNotifications })
  items.push({
    label: state.checking ? 'Проверяем обновления…' : 'Проверить обновления',
    enabled: !state.checking,
    click: actions.checkForUpdates,
  })
  // A downloaded update adds this entry at once; while busy it is greyed out and its label says
  // what it waits for.
  if (state.downloaded)
    items.push({
      label: state.busy ? 'Обновление после звонка и отправки' : 'Перезапустить и обновить',
      enabled: !state.busy,
      click: actions.restartToUpdate,
    })
  items.push({ type: 'separator' }, { label: 'Выход', click: actions.quit })
  return items
}

/** `refresh` is called whenever something that the menu tells has changed. */
export function createTray(options: { image: NativeImage; state: () => TrayState; actions: TrayActions }) {
  const tray = new Tray(options.image)
  const refresh = () =>
    tray.setContextMenu(Menu.buildFromTemplate(trayMenu(options.state(), options.actions)))
  tray.setToolTip('Talvek')
  tray.on('click', options.actions.showWindow)
  // Gives the icon its first menu, before anything has changed.
  refresh()
  return { refresh }
}
