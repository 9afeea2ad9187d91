// Notices of the page and of the shell, as a person would see them on the desktop.
import { EventEmitter } from 'node:events'
import type { PageNotice } from '../page/main-world.ts'
import type { Control } from './control.ts'

export type Notices = ReturnType<typeof createNotices>

export function createNotices({ control }: { control: Control }) {
  let shown: (PageNotice & { id: unknown; click: () => void })[] = []

  const notices = {
    show(notice: PageNotice, click: () => void, id: unknown) {
      // A notice with the tag of an earlier one takes its place.
      shown = shown.filter(({ tag }) => !tag || tag !== notice.tag)
      shown.push({ ...notice, id, click })
    },
    remove(id: unknown) {
      shown = shown.filter((notice) => notice.id !== id)
    },
  }

  control.on('notices', () => shown.map(({ title, body, tag, silent }) => ({ title, body, tag, silent })))
  control.on('clickNotice', (index: number) => {
    const notice = shown[index]
    if (!notice) throw new Error(`There are ${shown.length} notices, no number ${index}.`)
    notices.remove(notice.id)
    notice.click()
  })

  class Notification extends EventEmitter {
    static isSupported = () => control.active // without a page, nothing here can show one
    readonly #notice: PageNotice
    constructor({ title = '', body = '', silent = false }: Electron.NotificationConstructorOptions = {}) {
      super()
      this.#notice = { title, body, silent, tag: '' }
    }
    show() {
      notices.show(this.#notice, () => this.emit('click'), this)
    }
    close() {
      notices.remove(this)
    }
  }

  return { ...notices, Notification }
}
