// `Menu` and `Tray`: lists of items that tests choose from.
import { EventEmitter } from 'node:events'
import type { Control } from './control.ts'

type Item = Pick<Electron.MenuItemConstructorOptions, 'label' | 'enabled' | 'click' | 'type' | 'role'> & {
  submenu?: Item[]
}

export function createMenus({ control }: { control: Control }) {
  // The menu that was last opened with `popup()`, shared by all menus of one `createMenus` call.
  // It stays set after a choice, and until the first popup `menuItems` gets an empty list.
  let popup: Menu | undefined

  class Menu {
    static buildFromTemplate = (items: Item[]) => new Menu(items)
    static setApplicationMenu() {}
    readonly items: Item[]
    constructor(items: Item[] = []) {
      this.items = items
    }
    popup() {
      popup = this
    }
  }

  class Tray extends EventEmitter {
    #menu: Menu | undefined
    constructor(_image: unknown) {
      super()
      control.on('trayClick', () => void this.emit('click'))
      // `#menu` is read when the request comes, so a menu set after construction counts, and
      // `null` leaves an empty list.
      control.on('trayItems', () => described(this.#menu))
      control.on('trayItem', (label: string) => choose(this.#menu, label))
    }
    setToolTip() {}
    setContextMenu(menu: Menu | null) {
      this.#menu = menu ?? undefined
    }
  }

  control.on('menuItems', () => described(popup))

  return { Menu, Tray }
}

/**
 * Separators are dropped, a missing label falls back to the role, and `enabled` counts as true
 * unless given.
 */
const described = (menu: { items: Item[] } | undefined) =>
  menu?.items
    .filter(({ type }) => type !== 'separator')
    .map(({ label, role, enabled = true }) => ({ label: label ?? role, enabled })) ?? []

/**
 * Looks through the top level only and takes the first exact label. A missing or disabled item
 * throws instead of being passed over.
 */
function choose(menu: { items: Item[] } | undefined, label: string) {
  const item = menu?.items.find((one) => one.label === label)
  if (!item) throw new Error(`The menu has no item "${label}"`)
  if (item.enabled === false) throw new Error(`The item "${label}" is disabled`)
  item.click?.({} as never, undefined, {} as never)
}
