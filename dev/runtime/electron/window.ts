// `BrowserWindow`: the one window, shown or hidden. Hidden means minimised, but kept awake: a closed page would be
// gone, and a minimised one is slowed down.
import { readFileSync } from 'node:fs'
import { EventEmitter } from 'node:events'
import type { Chromium } from '../chromium/process.ts'
import { holdWindow } from '../chromium/close-button.ts'
import type { PageMessage } from '../page/bridge-world.ts'
import type { Parcels } from '../chromium/parcels.ts'
import { preventable, type Application } from './application.ts'
import { createContents, type Contents } from './contents.ts'
import type { Control } from './control.ts'
import type { Messages } from './messages.ts'
import type { Notices } from './notices.ts'
import type { BrowserSession } from './session.ts'

type Parts = {
  application: Application
  browserSession: BrowserSession
  control: Control
  messages: Messages
  notices: Notices
  parcels: Parcels
}

type Surface = Pick<
  Electron.BrowserWindow,
  | 'close'
  | 'focus'
  | 'hide'
  | 'isDestroyed'
  | 'isMinimized'
  | 'loadURL'
  | 'restore'
  | 'setContentProtection'
  | 'show'
>

export function createBrowserWindow(parts: Parts) {
  const { application, control, notices } = parts

  return class BrowserWindow extends EventEmitter implements Surface {
    readonly webContents: Contents['contents']
    readonly #contents: Contents
    readonly #browser: Promise<Chromium>
    readonly #closed: () => void
    /**
     * Settled by the first load that succeeds; later loads don't change it.
     */
    readonly #loaded = Promise.withResolvers<string>()
    #destroyed = false
    #focused = false
    #shown = true
    /**
     * The end of the chain of changes to Chromium's window, so that they run one after another in
     * the order they were asked for.
     */
    #presented: Promise<void> = Promise.resolve()

    constructor({
      width = 800,
      height = 600,
      show = true,
      webPreferences,
    }: Electron.BrowserWindowConstructorOptions = {}) {
      super()
      this.#browser = application.browser()
      const bridge = webPreferences?.preload && readFileSync(webPreferences.preload, 'utf8')
      this.#contents = createContents({
        ...parts,
        browser: this.#browser,
        bridge,
        heard: (message) => this.#heard(message),
      })
      this.webContents = this.#contents.contents
      this.#closed = application.windowOpened(this)
      // Nobody can listen yet, so the 'focus' event goes unheard. `#shown` is already true, so
      // this only brings the page to the front.
      if (show) this.show()
      void this.#prepare(width, height).catch(() => {}) // Chromium has ended

      // The newest window takes over these answers. If a 'close' listener hides the window
      // instead, the test gets its reply only after Chromium has been told to minimise it.
      control.on('close', () => {
        this.close()
        return this.#presented
      })
      control.on('loaded', () => this.#loaded.promise)
      control.on('isShown', () => this.#shown)
      control.on('invokeFrom', (place: string, channel: string, args: unknown[]) =>
        this.#contents.invokeFrom(place, channel, args),
      )
    }

    async #prepare(width: number, height: number) {
      // "1280x720" becomes 1280 and 720 and overrides the size that the shell asked for.
      const chosen = process.env.TALVEK_WINDOW_SIZE?.split('x').map(Number)
      if (chosen) [width, height] = chosen as [number, number]
      const { browser, page, headless } = await this.#browser
      // Started here but awaited last, so that sizing the window need not wait for it. The button
      // then takes the same path as the shell's own `close`. A headless browser has no button to
      // hold.
      const held = headless || holdWindow(page.session, () => this.close())
      const { windowId } = await browser.send('Browser.getWindowForTarget', { targetId: page.targetId })
      await browser.send('Browser.setContentsSize', { windowId, width, height })
      await held
    }

    #heard(message: PageMessage) {
      // Focus reports count only while the window is shown. A hidden page has its focus emulated,
      // so its report says nothing about the person.
      if ('focused' in message && this.#shown) this.#setFocused(message.focused)
      else if ('focused' in message)
        this.#contents.tell({ shown: false }) // a page that loads while it is hidden
      else if ('notice' in message)
        notices.show(message.content, () => this.#contents.tell({ clicked: message.notice }), message.notice)
      else if ('unnotice' in message) notices.remove(message.unnotice)
      else if ('contextMenu' in message)
        this.webContents.emit('context-menu', preventable(), {
          ...message.contextMenu,
          frame: this.webContents.mainFrame,
        })
    }

    #setFocused(focused: boolean) {
      // `show` and `hide` set the focus themselves and the page may report the same again; only a
      // real change becomes an event.
      if (this.#focused === focused) return
      this.#focused = focused
      this.emit(focused ? 'focus' : 'blur')
    }

    async loadURL(url: string) {
      await this.#contents.load(url, () => this.emit('ready-to-show'))
      // Reached only when the load succeeds, so a test that asks for 'loaded' goes on waiting
      // after a failure.
      this.#loaded.resolve(url)
    }

    show() {
      this.#present(true)
      this.#setFocused(true)
    }

    hide() {
      this.#present(false)
      if (!control.active)
        console.error('Talvek goes on in the background. Start it again to see it; Ctrl-C here ends it.')
      this.#setFocused(false)
    }

    focus() {
      // A hidden window stays hidden: only `show` brings it back.
      if (this.#shown) this.show()
    }

    /**
     * The state and its event change at once, while Chromium follows later through the chain.
     * `changed` is fixed at the time of the call, so a quick hide and show still runs both steps
     * in turn and ends with a normal window.
     */
    #present(shown: boolean) {
      const changed = this.#shown !== shown
      this.#shown = shown
      if (changed) this.emit(shown ? 'show' : 'hide')
      const present = async () => {
        const { browser, page } = await this.#browser
        const { session, targetId } = page
        await this.#contents.opened
        if (changed) {
          const { windowId } = await browser.send('Browser.getWindowForTarget', { targetId })
          const windowState = shown ? 'normal' : 'minimized'
          // Focus emulation is switched on before the window is minimised, so the page isn't
          // without focus in between. The page hears of the change last, once the window has its
          // new state.
          await session.send('Emulation.setFocusEmulationEnabled', { enabled: !shown })
          await browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState } })
        }
        if (shown) await session.send('Page.bringToFront')
        if (changed) this.#contents.tell({ shown })
      }
      // The catch also keeps the chain usable: after a rejection, no later step would run.
      this.#presented = this.#presented.then(present).catch(() => {}) // the window may have closed meanwhile
    }

    restore() {}
    isMinimized() {
      return false
    }
    isDestroyed() {
      return this.#destroyed
    }
    setContentProtection() {}

    close() {
      const announced = preventable()
      this.emit('close', announced)
      // A listener that calls `preventDefault` keeps the window. The second test lets the rest run
      // only once, however often `close` is called.
      if (announced.defaultPrevented || this.#destroyed) return
      // Set before anything is torn down, so that listeners of 'closed' find `isDestroyed` true.
      // The application is told last, after those listeners have run.
      this.#destroyed = true
      this.#contents.destroy()
      this.emit('closed')
      this.#closed()
    }
  }
}
