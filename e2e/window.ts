// Opens the built shell in a real window, for people's journeys: what happens in the page goes through Playwright's
// `page`, what a person does outside of it (close button, tray, dialogs, notices) through the window's own verbs.
import { spawn, type ChildProcess } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium, type Browser, type Page } from 'playwright-core'
import { standIn } from '../dev/runtime/index.ts'

export type WindowOptions = {
  /** The folder that holds the user data directory; a fresh one if it isn't given. */
  userData?: string
  /** `LANGUAGE` chooses the system's language, `TZ` its time zone; `TALVEK_FAKE_MEDIA: '0'` takes the devices away. */
  env?: Record<string, string>
  /** Arguments of the shell, such as a link. */
  args?: string[]
  /** The size of the page. */
  size?: { width: number; height: number }
  /** False shows the window on the display that `DISPLAY` names. */
  headless?: boolean
  /** Another shell than the built one. */
  main?: string
}

export type Notice = { title: string; body: string; tag: string; silent: boolean }
export type MenuItem = { label: string; enabled: boolean }
export type TalvekWindow = Awaited<ReturnType<typeof openWindow>>

const builtShell = fileURLToPath(new URL('../build/app/main.js', import.meta.url))

export async function openWindow(options: WindowOptions = {}) {
  const userData = options.userData ?? freshFolder()
  const shell = startShell({ ...options, userData })
  const { ask, exited, logs } = shell

  let browser: Browser
  let page: Page
  try {
    ;({ browser, page } = await connect(await ask<string>('debuggerAddress'), ask<string>('loaded')))
  } catch (cause) {
    shell.kill()
    throw new Error(`The window did not open.\n${logs.join('\n')}`, { cause })
  }
  page.on('console', (message) => logs.push(`[page ${message.type()}] ${message.text()}`))
  page.on('pageerror', (error) => logs.push(`[page error] ${error.stack ?? error.message}`))

  return {
    page,
    userData,
    /** What shell and page have written so far, line by line. */
    logs,
    /** Settles with the exit code when the shell has ended (null after a kill). */
    exited,

    /** Presses the window's close button. */
    close: () => ask<void>('close'),
    isShown: () => ask<boolean>('isShown'),
    trayClick: () => ask<void>('trayClick'),
    trayItems: () => ask<MenuItem[]>('trayItems'),
    trayItem: (label: string) => ask<void>('trayItem', label),
    /** The items of the context menu that opened last. */
    menuItems: () => ask<MenuItem[]>('menuItems'),
    menuItem: (label: string) => ask<void>('menuItem', label),
    /** Answers the open dialog, or the next one: a path or null for a save dialog, the button's number otherwise. */
    answerDialog: (answer: string | number | null) => ask<void>('answerDialog', answer),
    notices: () => ask<Notice[]>('notices'),
    clickNotice: (index: number) => ask<void>('clickNotice', index),
    /** The links that went to the system's browser. */
    openedLinks: () => ask<string[]>('openedLinks'),
    /** Calls a channel from the frame whose address contains `urlPart`, past everything that the page offers. */
    invokeFrom: (urlPart: string, channel: string, ...args: unknown[]) =>
      ask<unknown>('invokeFrom', urlPart, channel, args),

    async quit() {
      await Promise.race([ask('quit'), exited])
      return exited
    },
    /** Ends the shell as a crash would. */
    async kill() {
      shell.kill()
      await exited
      await browser.close().catch(() => {})
    },
  }
}

/** Starts the shell without waiting for a window, as a second start does. */
export function startShell({
  userData = freshFolder(),
  env,
  args = [],
  size,
  headless,
  main,
}: WindowOptions = {}) {
  const runtime = standIn(main ?? builtShell)
  const child = spawn(runtime.command, [...runtime.args, ...args], {
    stdio: ['ignore', 'pipe', 'pipe', 'ipc'],
    env: {
      ...process.env,
      LANG: 'C.UTF-8', // files keep their names wherever tests run
      TALVEK_APP_DATA: userData,
      TALVEK_TEST_CONTROL: '1',
      TALVEK_HEADLESS: headless === false ? '0' : '1',
      TALVEK_FAKE_MEDIA: '1', // a camera and a microphone that any machine has
      ...(size && { TALVEK_WINDOW_SIZE: `${size.width}x${size.height}` }),
      ...runtime.env,
      ...env,
    },
  })
  const logs: string[] = []
  for (const stream of [child.stdout!, child.stderr!])
    stream.setEncoding('utf8').on('data', (text: string) => logs.push(...text.split('\n').filter(Boolean)))
  const exited = new Promise<number | null>((resolve) => child.once('close', resolve))
  return { logs, exited, ask: createAsk(child, logs), kill: () => void child.kill('SIGKILL') }
}

function createAsk(child: ChildProcess, logs: string[]) {
  const waiting = new Map<number, PromiseWithResolvers<unknown>>()
  let last = 0
  child.on('message', ({ id, value, error }: { id: number; value?: unknown; error?: string }) => {
    const question = waiting.get(id)
    waiting.delete(id)
    if (error === undefined) question?.resolve(value)
    else question?.reject(new Error(error))
  })
  child.once('close', () => {
    for (const { reject } of waiting.values()) reject(new Error(`The shell has ended.\n${logs.join('\n')}`))
  })

  return <T>(ask: string, ...args: unknown[]): Promise<T> => {
    const question = Promise.withResolvers<T>()
    waiting.set(++last, question as PromiseWithResolvers<unknown>)
    child.send({ id: last, ask, args }, (error) => error && question.reject(error))
    return question.promise
  }
}

async function connect(address: string, loaded: Promise<string>) {
  const socket = new WebSocket(address)
  await new Promise((resolve, reject) => {
    socket.addEventListener('open', resolve)
    socket.addEventListener('error', reject)
  })
  const browser = await chromium.connectOverCDP(
    {
      send: (message) => socket.send(JSON.stringify({ ...message, ...corrected(message) })),
      close: () => socket.close(),
      set onmessage(listener: (message: object) => void) {
        socket.addEventListener('message', ({ data }) => listener(JSON.parse(String(data))))
      },
      set onclose(listener: () => void) {
        socket.addEventListener('close', () => listener())
      },
    },
    { noDefaults: true },
  )
  const [context] = browser.contexts()
  const page = context.pages()[0] ?? (await context.waitForEvent('page'))
  const { origin } = new URL(await loaded)
  await page.waitForURL((url) => url.origin === origin)
  return { browser, page }
}

/** Playwright's wishes that a window of this shell must not be granted as they are. */
function corrected({ method, params }: { method?: string; params?: object }) {
  // It lets every page believe that it has the focus; a hidden window must know that it hasn't.
  if (method === 'Emulation.setFocusEmulationEnabled') return { params: { enabled: false } }
  // It would be told every sent file again, as text.
  if (method === 'Network.enable') return { params: { ...params, maxPostDataSize: 65_536 } }
  return {}
}

const folders: string[] = []
process.once('exit', () => {
  for (const folder of folders) rmSync(folder, { recursive: true, force: true })
})

function freshFolder() {
  const folder = mkdtempSync(join(tmpdir(), 'talvek-window-'))
  folders.push(folder)
  return folder
}
