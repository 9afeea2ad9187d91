// `Menu` and `Tray`: lists of items that tests choose from.
import { EventEmitter } from 'node:events'
import type { Control } from './control.ts'

type Item = Pick<Electron.MenuItemConstructorOptions, 'label' | 'enabled' | 'click' | 'type' | 'role'>
type Editor = { webContents: { edit(command: string): Promise<void> } }

export function createMenus({ control }: { control: Control }) {
  // What the latest popup showed and the window it belonged to; each new popup replaces both, and
  // the two questions below read them.
  let popup: Item[] = []
  let editor: Editor | undefined

  class Menu {
    static buildFromTemplate = (items: Item[]) => new Menu(items)
    static setApplicationMenu() {}
    readonly items: Item[]
    constructor(items: Item[] = []) {
      this.items = items
    }
    popup({ window }: { window: Editor }) {
      popup = this.items
      editor = window
    }
  }

  class Tray extends EventEmitter {
    #items: Item[] = []
    constructor(_image: unknown) {
      super()
      // A later `Tray` takes these three answers over. They read `#items` when asked, so a menu
      // set afterwards counts.
      control.on('trayClick', () => void this.emit('click'))
      control.on('trayItems', () => described(this.#items))
      control.on('trayItem', (label: string) => find(this.#items, label).click?.({} as never, undefined, {}))
    }
    setToolTip() {}
    setContextMenu(menu: Menu | null) {
      this.#items = menu?.items ?? []
    }
  }

  control.on('menuItems', () => described(popup))
  // The item is chosen by its visible name, but its `role` is what goes to the page as the editing
  // command.
  control.on('menuItem', (label: string) => editor?.webContents.edit(find(popup, label).role ?? ''))

  return { Menu, Tray }
}

/**
 * An item `{ role: 'copy' }` goes by "copy", while `{ label: 'Copy text', role: 'copy' }` goes by
 * "Copy text" alone.
 */
const nameOf = ({ label, role }: Item) => label ?? role

const described = (items: Item[]) =>
  items
    .filter(({ type }) => type !== 'separator')
    .map((item) => ({ label: nameOf(item), enabled: item.enabled ?? true }))

/**
 * The first of two equal names wins. What is thrown here reaches the test as the `error` of its
 * reply.
 */
function find(items: Item[], label: string) {
  const item = items.find((one) => nameOf(one) === label)
  if (!item) throw new Error(`The menu has no item "${label}"`)
  if (item.enabled === false) throw new Error(`The item "${label}" is disabled`)
  return item
}
