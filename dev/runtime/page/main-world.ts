// Runs in the page's own world before its code: puts the bridge's members there, and leads what a plain browser
// answers differently (cached media, opening windows, notices) to the layer.
// The page gets this function as text.
import type { joinWorlds } from './worlds.ts'

export type PageNotice = { title: string; body: string; tag: string; silent: boolean }
/** What the bridge's world offers to this one. */
export type Host = {
  (what: 'notice', notice: PageNotice, click: () => void): number
  (what: 'unnotice', id: number): void
}

/** What this world offers to the bridge's. */
export type PageEntry = {
  (what: 'expose', value: unknown, name: string): void
  (what: 'shown', value: boolean): void
}

export function mainWorld(join: typeof joinWorlds, greeting: string, media: Record<string, string>) {
  if (window !== window.top) return

  addEventListener(
    greeting,
    (event) => {
      event.stopImmediatePropagation()
      const element = (event as MouseEvent).relatedTarget!
      const entry: PageEntry = (what: 'expose' | 'shown', value: unknown, name?: string) => {
        if (what === 'expose') Object.defineProperty(window, name!, { value, enumerable: true })
        else if (shown !== value) {
          shown = value as boolean
          window.dispatchEvent(new Event(shown ? 'focus' : 'blur'))
        }
      }
      const host = join(element, 'talvek-to-bridge', 'talvek-to-page', entry) as Host

      // A hidden page is kept awake by letting the browser believe that it has the focus.
      let shown = true
      const hasFocus = document.hasFocus.bind(document)
      document.hasFocus = () => shown && hasFocus()

      window.focus = () => {} // there, a page has no power over its window

      const open = window.open.bind(window)
      window.open = (...args) => {
        open(...args) // the shell hears of it and never lets a second window appear
        return null
      }

      window.Notification = class extends Notification {
        #id: number
        constructor(title: string, options: NotificationOptions = {}) {
          super(title, options)
          const { body = '', tag = '', silent } = options
          const notice = { title, body, tag, silent: silent === true }
          this.#id = host('notice', notice, () => this.dispatchEvent(new Event('click')))
        }
        override close() {
          super.close()
          host('unnotice', this.#id)
        }
      }
    },
    { once: true },
  )

  const servedAt = (url: string) => {
    const address = media[url.slice(0, url.indexOf(':') + 1)]
    return address && address + encodeURIComponent(url)
  }
  /** As the page had named it. */
  const askedFor = (url: string) => {
    const address = Object.values(media).find((one) => url.startsWith(one))
    return address ? decodeURIComponent(url.slice(address.length)) : url
  }

  const nativeFetch = window.fetch.bind(window)
  window.fetch = (input, init) => {
    const redirected = servedAt(input instanceof Request ? input.url : String(input))
    if (!redirected) return nativeFetch(input, init)
    return nativeFetch(input instanceof Request ? new Request(redirected, input) : redirected, init)
  }

  // Of a scheme that it doesn't know, a plain browser shows pictures but gives none to a canvas.
  for (const { prototype } of [HTMLImageElement, HTMLMediaElement]) {
    const src = Object.getOwnPropertyDescriptor(prototype, 'src')!
    Object.defineProperty(prototype, 'src', {
      ...src,
      get() {
        return askedFor(String(src.get!.call(this)))
      },
      set(url: unknown) {
        src.set!.call(this, servedAt(String(url)) ?? url)
      },
    })
    prototype.setAttribute = function (name, value) {
      const served = name === 'src' ? servedAt(value) : undefined
      Element.prototype.setAttribute.call(this, name, served ?? value)
    }
  }
}
