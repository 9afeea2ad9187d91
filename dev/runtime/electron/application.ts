// `app`: the process as a whole, from its name to its end.
import { EventEmitter } from 'node:events'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { homedir, tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { startChromium, type Chromium } from '../chromium/process.ts'
import type { Loopback } from '../chromium/loopback.ts'
import type { Control } from './control.ts'
import { handOver, lockDirectory, type Start } from './single-instance.ts'

/**
 * Runs the life of the process: it collects names, paths and switches, starts Chromium once,
 * announces `ready`, and takes the process down in order. The shell's own script runs first; what
 * it sets there is used when `browser` starts Chromium, either on taking the single-instance lock
 * or in the `setImmediate` that follows. Signals, the control, the last window and the end of
 * Chromium all lead to `quit`, which asks listeners and windows before `end` stops the browser.
 * The flag `quitting` keeps these ways from running into each other.
 */
export type Application = ReturnType<typeof createApplication>
type Closable = { close(): void; isDestroyed(): boolean }

export function createApplication({ control, loopback }: { control: Control; loopback: Loopback }) {
  const events = new EventEmitter()
  const ready = Promise.withResolvers<void>()
  const windows = new Set<Closable>()
  // Read when Chromium is spawned, so a switch appended later has no effect.
  const switches: string[] = []
  const appData = process.env.TALVEK_APP_DATA ?? process.env.XDG_CONFIG_HOME ?? join(homedir(), '.config')
  let name = 'shell'
  let isReady = false
  let quitting = false
  let handedOver = Promise.resolve()
  let chromium: Promise<Chromium> | undefined
  const startPage = loopback.open((_rest, _request, response) => {
    response.setHeader('content-type', 'text/html')
    response.end('<!doctype html><title>Talvek</title>')
  })
  const paths: Partial<Record<string, string>> = { appData, temp: tmpdir() }

  // A path that was set wins. Otherwise `userData` is made from the current name, such as
  // `~/.config/shell`, and `sessionData` follows `userData`. Since the name is read at each call,
  // `setName` changes later answers.
  const getPath = (place: string) => {
    const path = paths[place] ?? (place === 'userData' ? join(appData, name) : undefined)
    if (path) return path
    if (place === 'sessionData') return getPath('userData')
    throw new Error(`Failed to get '${place}' path`)
  }

  /** Chromium is started once, as early as its directory is certain: most of a start is waiting for it. */
  function browser(): Promise<Chromium> {
    // The promise is stored before anything is awaited, so callers that come at the same time
    // share one Chromium.
    if (chromium) return chromium
    const display = process.env.DISPLAY || process.env.WAYLAND_DISPLAY
    const headless = !display || process.env.TALVEK_HEADLESS === '1'
    if (!display && !control.active) console.error('No display here: Talvek runs without a visible window.')
    const profile = getPath('sessionData')
    if (control.active) {
      const contact = join(profile, 'DevToolsActivePort') // Chromium writes it
      // A file left by an earlier run would give `readWhenThere` a port that is no longer in use.
      rmSync(contact, { force: true })
      // With port 0, Chromium picks a free one and writes it into the file.
      switches.push('--remote-debugging-port=0')
      control.on('debuggerAddress', () => readWhenThere(contact))
    }
    if (process.env.TALVEK_FAKE_MEDIA === '1') switches.push('--use-fake-device-for-media-stream')
    // By itself, Chromium only speaks the languages whose texts it has installed.
    const languages = (process.env.LANGUAGE || process.env.LANG?.split('.')[0] || 'C').replaceAll('_', '-')
    // `LANGUAGE=de_DE:en` becomes `--accept-lang=de-DE,en`, and `LANG=de_DE.UTF-8` gives `de-DE`.
    // For `C` the browser keeps its default.
    if (languages !== 'C') switches.push(`--accept-lang=${languages.replaceAll(':', ',')}`)
    chromium = startPage.then((address) => startChromium({ profile, startPage: address, switches, headless }))
    chromium.then(
      ({ exited }) => exited.then(quit), // it crashed, or the person closed a window that could not be held
      (error: Error) => {
        console.error(error.message)
        process.exit(1)
      },
    )
    return chromium
  }

  async function end() {
    // A second instance must have passed on its arguments before it exits.
    await handedOver
    if (chromium) await (await chromium).end()
    process.exit()
  }

  function quit() {
    if (quitting) return
    // Set before asking, because closing the windows below can lead back to `quit` through
    // `windowOpened`.
    quitting = true
    // The order matters: `before-quit`, then the windows, then `will-quit`, and the first refusal
    // stops the rest. `quitting` then falls back to false, so that a later attempt can succeed.
    quitting = !emit('before-quit') && allClosed() && !emit('will-quit')
    if (!quitting) return
    emit('quit')
    void end()
  }

  const allClosed = () =>
    [...windows].every((window) => {
      window.close()
      return window.isDestroyed() // it may refuse
    })

  /** True when a listener prevented what the event announces. */
  function emit(event: string, ...args: unknown[]) {
    const announced = preventable()
    events.emit(event, announced, ...args)
    return announced.defaultPrevented
  }

  // Waits until the shell's script has run through, so that its paths, switches and listeners are
  // in place. If it has quit by then, no browser is started here.
  setImmediate(() => {
    if (quitting) return
    void browser()
    isReady = true
    // Listeners of `ready` run before whoever awaits `whenReady`.
    emit('ready')
    ready.resolve()
  })
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, quit)
  control.on('quit', quit)

  // The shell gets the emitter itself, so `app.on` hears what `emit` announces.
  const app = Object.assign(events, {
    isPackaged: false,
    commandLine: {
      appendSwitch: (flag: string, value?: string) =>
        void switches.push(value === undefined ? `--${flag}` : `--${flag}=${value}`),
    },
    getName: () => name,
    setName: (text: string) => void (name = text),
    setAppUserModelId: () => {},
    setAboutPanelOptions: () => {},
    setAsDefaultProtocolClient: () => false,
    getPath,
    setPath(place: string, path: string) {
      if (!existsSync(path)) throw new Error('Failed to set path')
      paths[place] = path
    },
    requestSingleInstanceLock() {
      const userData = getPath('userData')
      // A second start may come early; its event is held back until this instance is ready.
      const heard = ({ argv, directory }: Start) =>
        void ready.promise.then(() => emit('second-instance', argv, directory, {}))
      const first = lockDirectory(userData, loopback, heard)
      // Holding the lock means that the directory is settled, so Chromium can start before
      // `ready`.
      if (first) void browser()
      else handedOver = handOver(userData, { argv: process.argv, directory: process.cwd() })
      return first
    },
    isReady: () => isReady,
    whenReady: () => ready.promise,
    quit,
  }) satisfies Pick<
    Electron.App,
    | 'isPackaged'
    | 'getName'
    | 'setName'
    | 'setAppUserModelId'
    | 'setAboutPanelOptions'
    | 'setAsDefaultProtocolClient'
    | 'getPath'
    | 'setPath'
    | 'requestSingleInstanceLock'
    | 'isReady'
    | 'whenReady'
    | 'quit'
  > & { commandLine: Pick<Electron.CommandLine, 'appendSwitch'> }

  return {
    app,
    browser,
    /** Called by a window that opens; what it returns is called when that window has closed. */
    windowOpened(window: Closable) {
      windows.add(window)
      return () => {
        windows.delete(window)
        // While quitting, the last window to close must not start another round.
        if (windows.size > 0 || quitting) return
        if (events.listenerCount('window-all-closed')) emit('window-all-closed')
        else quit()
      }
    },
  }
}

async function readWhenThere(path: string) {
  for (;;) {
    const [port, place] = existsSync(path) ? readFileSync(path, 'utf8').split('\n') : []
    if (port && place) return `ws://127.0.0.1:${port}${place}`
    await delay(10)
  }
}

/**
 * A fresh event for each announcement, whose flag the sender reads after `emit` returns. That
 * works because an emitter calls its listeners synchronously.
 */
export function preventable() {
  return {
    defaultPrevented: false,
    preventDefault() {
      this.defaultPrevented = true
    },
  }
}
