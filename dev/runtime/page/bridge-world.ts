// Runs in a world of its own beside the page, before the page's code: gives the shell's bridge script its
// `electron`, and carries its messages. The page gets this function as text.
import type { Host, PageEntry, PageNotice } from './main-world.ts'
import type { pack, Parcel, unpack } from './values.ts'
import type { joinWorlds } from './worlds.ts'

export type BridgeOptions = {
  /** The name of the function by which the browser hands a text to the layer, and says which frame it is from. */
  tell: string
  /** The name of the function that the layer calls with its own texts. */
  hear: string
  /** Where parcels go and come from. */
  parcels: string
  greeting: string
  platform: NodeJS.Platform
}

/** Page to layer. */
export type PageMessage =
  | { invoke: number; channel: string; args: unknown[] }
  | { focused: boolean }
  | { notice: number; content: PageNotice }
  | { unnotice: number }
  | { contextMenu: { x: number; y: number; isEditable: boolean; editFlags: Record<string, boolean> } }

/** Layer to page. */
export type LayerMessage =
  | { answered: number; value?: unknown; error?: string }
  | { channel: string; args: unknown[] }
  | { clicked: number }
  | { shown: boolean }

type Listener = (event: object, ...args: unknown[]) => void
type BridgeScript = (
  require: (name: string) => unknown,
  module: object,
  exports: object,
  process: object,
) => void

export function bridgeWorld(
  tools: { join: typeof joinWorlds; pack: typeof pack; unpack: typeof unpack },
  options: BridgeOptions,
  script?: BridgeScript,
) {
  const calls = new Map<number, PromiseWithResolvers<unknown>>()
  const listeners = new Map<string, Listener[]>()
  const clicks: (() => void)[] = []
  let callCount = 0
  let page: PageEntry | undefined

  const world = globalThis as unknown as Record<string, (text: string) => void>
  const sender = crypto.randomUUID()
  let parcelCount = 0
  let previous: Promise<unknown> = Promise.resolve()

  const send = (parcel: Parcel) => {
    const name = `${sender}-${++parcelCount}`
    // A blob goes its way without being copied and told to every debugger, as plain bytes are.
    void fetch(options.parcels + name, { method: 'POST', body: new Blob([parcel]), mode: 'no-cors' })
    return name
  }
  const take = async (name: string) =>
    new Uint8Array(await (await fetch(options.parcels + name)).arrayBuffer())
  const post = (message: PageMessage) => world[options.tell](tools.pack(message, send))

  world[options.hear] = (text) => {
    const receive = async () => hear((await tools.unpack(text, take)) as LayerMessage)
    previous = previous.then(receive).catch(reportError) // a listener's mistake must not end the conversation
  }

  function hear(message: LayerMessage) {
    if ('answered' in message) {
      const call = calls.get(message.answered)
      calls.delete(message.answered)
      if (message.error === undefined) call?.resolve(message.value)
      else call?.reject(new Error(message.error))
    } else if ('clicked' in message) clicks[message.clicked]?.()
    else if ('shown' in message) page?.('shown', message.shown)
    else for (const listener of listeners.get(message.channel) ?? []) listener({}, ...message.args)
  }

  const ipcRenderer = {
    async invoke(channel: string, ...args: unknown[]) {
      const call = Promise.withResolvers<unknown>()
      post({ invoke: ++callCount, channel, args })
      calls.set(callCount, call)
      return call.promise
    },
    on(channel: string, listener: Listener) {
      listeners.set(channel, [...(listeners.get(channel) ?? []), listener])
      return ipcRenderer
    },
    removeListener(channel: string, listener: Listener) {
      const known = listeners.get(channel) ?? []
      listeners.set(channel, known.toSpliced(known.lastIndexOf(listener), known.includes(listener) ? 1 : 0))
      return ipcRenderer
    },
  }
  if (!script || window !== window.top) return ipcRenderer

  const host = ((what: 'notice' | 'unnotice', content: PageNotice | number, click: () => void) => {
    if (what === 'unnotice') return post({ unnotice: content as number })
    const notice = clicks.push(click) - 1
    post({ notice, content: content as PageNotice })
    return notice
  }) as Host
  const element = document.createElement('i')
  page = tools.join(element, 'talvek-to-page', 'talvek-to-bridge', host)
  dispatchEvent(new MouseEvent(options.greeting, { relatedTarget: element }))

  addEventListener('focus', () => post({ focused: true }))
  addEventListener('blur', () => post({ focused: false }))
  addEventListener('contextmenu', (event) => {
    if (event.defaultPrevented) return
    const target = event.composedPath()[0] as HTMLElement
    const field = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement
    const isEditable = field ? !target.readOnly && !target.disabled : target.isContentEditable
    const selected = field ? target.selectionStart !== target.selectionEnd : !getSelection()?.isCollapsed
    const text = field ? target.value : target.textContent
    const editFlags = {
      canUndo: isEditable && document.queryCommandEnabled('undo'),
      canRedo: isEditable && document.queryCommandEnabled('redo'),
      canCut: isEditable && selected,
      canCopy: selected,
      canPaste: isEditable,
      canSelectAll: Boolean(text),
    }
    if (!isEditable) event.preventDefault() // there, Chromium would offer a browser's menu
    post({ contextMenu: { x: event.clientX, y: event.clientY, isEditable, editFlags } })
  })

  const exposeInMainWorld = (name: string, value: unknown) => page('expose', value, name)
  const electron = { ipcRenderer, contextBridge: { exposeInMainWorld } }
  const require = (name: string) => {
    if (name === 'electron') return electron
    throw new Error(`A sandboxed bridge script can't load "${name}".`)
  }
  const module = { exports: {} }
  script(require, module, module.exports, { platform: options.platform, type: 'renderer', sandboxed: true })
  return ipcRenderer
}
