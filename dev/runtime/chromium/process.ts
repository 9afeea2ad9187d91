// Starts Chromium as the shell's own window and makes sure that it never outlives the shell.
import { spawn } from 'node:child_process'
import { existsSync, mkdirSync, readlinkSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { installChromium } from '../find-chromium.ts'
import { firstPage, type Page } from './page.ts'
import { openProtocol, type Protocol } from './protocol.ts'

export type Chromium = Protocol & {
  page: Page
  startPage: string
  headless: boolean
  exited: Promise<unknown>
  end(): Promise<void>
}

const ALWAYS = [
  '--remote-debugging-pipe', // when the shell's end of the pipe closes, however it died, Chromium ends itself
  // Nothing reaches the network but the page itself.
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-default-apps',
  '--disable-dev-shm-usage', // containers often have little of it
  '--disable-domain-reliability',
  '--disable-extensions',
  '--disable-quic',
  '--disable-sync',
  '--no-pings',
  '--no-first-run',
  '--no-default-browser-check',
  '--hide-crash-restore-bubble',
  '--noerrdialogs',
  '--password-store=basic',
  // A hidden window goes on working.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  '--disable-popup-blocking', // the shell decides about new windows
  '--disable-features=Translate,MediaRouter,OptimizationHints,DialMediaRouteProvider,IntensiveWakeUpThrottling',
]

export async function startChromium({
  profile,
  startPage,
  switches,
  headless,
}: {
  profile: string
  /** An empty page of the same host as the shell's, so that its process can go on with that one. */
  startPage: string
  switches: string[]
  headless: boolean
}): Promise<Chromium> {
  const program = installChromium()
  mkdirSync(profile, { recursive: true })
  await formerOneGone(profile)

  // `--app` makes a window without tabs and address bar.
  const args = [...ALWAYS, `--app=${startPage}`, `--user-data-dir=${profile}`, ...switches]
  if (headless) args.push('--headless')
  if (process.getuid?.() === 0) args.push('--no-sandbox', '--test-type') // the second hides the warning about it
  const child = spawn(program, args, {
    stdio: ['ignore', 'ignore', 'pipe', 'pipe', 'pipe'],
    detached: true, // a Ctrl-C in the terminal is the shell's to answer
  })

  let complaints = ''
  child.stderr!.setEncoding('utf8').on('data', (text: string) => {
    complaints = (complaints + text).slice(-4000)
  })
  const exited = new Promise((resolve) => child.once('close', resolve).once('error', resolve))
  const protocol = openProtocol(child.stdio[3] as never, child.stdio[4] as never)
  const page = await Promise.race([firstPage(protocol), exited.then(() => undefined)]).catch(() => undefined)
  if (!page) throw new Error(`Chromium did not start.\n${complaints}`)

  return {
    ...protocol,
    page,
    startPage,
    headless,
    exited,
    /** Ends it in an orderly way, so that the page's storage is written. */
    async end() {
      void protocol.browser.send('Browser.close').catch(() => {})
      const late = setTimeout(() => child.kill('SIGKILL'), 5_000)
      await exited
      clearTimeout(late)
    },
  }
}

/** After the shell was killed its Chromium may still be writing the page's storage: a new one must wait for it. */
async function formerOneGone(profile: string) {
  const lock = join(profile, 'SingletonLock')
  const owner = () => {
    try {
      return Number(readlinkSync(lock).split('-').at(-1))
    } catch {
      return 0
    }
  }
  // Unlike a signal, this doesn't find a process that has ended and that nobody has buried yet.
  const alive = (pid: number) => existsSync(`/proc/${pid}/exe`)
  for (let waited = 0; owner() && alive(owner()) && waited < 5_000; waited += 20) await delay(20)
  // The shell holds the lock of this directory, so whatever is left here belongs to nobody.
  for (const name of ['SingletonLock', 'SingletonCookie', 'SingletonSocket'])
    rmSync(join(profile, name), { force: true })
}
