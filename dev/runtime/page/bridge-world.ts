// Runs in a world of its own beside the page, before the page's code: gives the shell's bridge script its
// `electron`, and carries its messages. The page gets this function as text.
import type { Host, PageNotice } from './main-world.ts'
import type { pack, unpack } from './values.ts'
import type { joinWorlds } from './worlds.ts'

export type BridgeOptions = {
  /** The function by which the browser tells the layer which frame speaks. */
  announce: string
  /** Where the layer listens for messages. */
  address: string
  greeting: string
  platform: NodeJS.Platform
}

/** Page to layer. */
export type PageMessage =
  | { invoke: number; channel: string; args: unknown[] }
  | { focus: true }
  | { focused: boolean }
  | { notice: number; content: PageNotice }
  | { unnotice: number }
  | { contextMenu: { x: number; y: number; isEditable: boolean; editFlags: Record<string, boolean> } }

/** Layer to page. */
export type LayerMessage =
  | { answered: number; value?: unknown; error?: string }
  | { channel: string; args: unknown[] }
  | { clicked: number }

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

  // Only this world knows the token; the layer hears from the browser itself which frame announced it.
  const token = Array.from(crypto.getRandomValues(new Uint32Array(4)), (part) => part.toString(36)).join('')
  ;(globalThis as unknown as Record<string, (token: string) => void>)[options.announce]!(token)
  const socket = new WebSocket(`${options.address}/${token}`)
  socket.binaryType = 'arraybuffer'

  let early: (string | Uint8Array<ArrayBuffer>)[] | undefined = []
  const post = (message: PageMessage) => {
    const packed = tools.pack(message)
    if (early) early.push(packed)
    else socket.send(packed)
  }
  socket.onopen = () => {
    for (const packed of early!) socket.send(packed)
    early = undefined
  }
  socket.onclose = () => {
    for (const { reject } of calls.values()) reject(new Error('The shell has ended.'))
    calls.clear()
  }
  socket.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
    const message: LayerMessage = tools.unpack(typeof data === 'string' ? data : new Uint8Array(data))
    if ('answered' in message) {
      const call = calls.get(message.answered)
      calls.delete(message.answered)
      if (message.error === undefined) call?.resolve(message.value)
      else call?.reject(new Error(message.error))
    } else if ('clicked' in message) clicks[message.clicked]?.()
    else for (const listener of [...(listeners.get(message.channel) ?? [])]) listener({}, ...message.args)
  }

  const ipcRenderer = {
    invoke(channel: string, ...args: unknown[]) {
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
      const rest = [...(listeners.get(channel) ?? [])]
      const index = rest.lastIndexOf(listener)
      if (index >= 0) rest.splice(index, 1)
      listeners.set(channel, rest)
      return ipcRenderer
    },
  }
  if (!script) return ipcRenderer
  if (window !== window.top) return

  const host = ((what: 'focus' | 'notice' | 'unnotice', content: PageNotice | number, click: () => void) => {
    if (what === 'focus') return post({ focus: true })
    if (what === 'unnotice') return post({ unnotice: content as number })
    const notice = clicks.push(click) - 1
    post({ notice, content: content as PageNotice })
    return notice
  }) as Host
  const element = document.createElement('i')
  const exposeInMainWorld = tools.join(element, 'talvek-to-page', 'talvek-to-bridge', host)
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
    post({ contextMenu: { x: event.clientX, y: event.clientY, isEditable, editFlags } })
  })

  const electron = { ipcRenderer, contextBridge: { exposeInMainWorld } }
  const require = (name: string) => {
    if (name === 'electron') return electron
    throw new Error(`A sandboxed bridge script can't load "${name}".`)
  }
  const module = { exports: {} }
  script(require, module, module.exports, { platform: options.platform, type: 'renderer', sandboxed: true })
  return undefined
}
