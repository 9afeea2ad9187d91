// All that people need to meet: a service of their own, a page built for it, and a computer for each of them.
import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { connect, createServer, type AddressInfo, type Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { buildShell } from '../app/build.ts'
import { buildPage, type Switch } from '../dev/build.ts'
import { startService } from '../dev/service/index.ts'
import { LAUNCH_OVERLAY_ID } from '../src/lib/bridge.ts'
import { openWindow, startShell, type TalvekWindow, type WindowOptions } from './window.ts'

export type World = Awaited<ReturnType<typeof openWorld>>

type WorldOptions = {
  /** Turns on what the shipped page leaves out. */
  switches?: readonly Switch[]
  /** Markup for the head of every page, before all that is ours. */
  head?: string
  /** Nobody's line can be cut: files of bots and channels are only fetched from the service's own address. */
  direct?: true
}

export async function openWorld({ switches, head = '', direct }: WorldOptions = {}) {
  const folder = mkdtempSync(join(tmpdir(), 'talvek-world-'))
  const service = await startService()
  await buildShell({ outDir: join(folder, 'app') })
  const built = await buildPage(service, {
    outDir: join(folder, 'desktop-dist'),
    ...(switches && { switches }),
  })
  const index = join(folder, 'desktop-dist/index.html')
  writeFileSync(
    index,
    readFileSync(index, 'utf8').replace('<head>', (tag) => tag + head),
  )

  const computers = new Map<string, Computer>()
  const windows = new Set<TalvekWindow>()

  return {
    service,
    /** What the page is made of. */
    built,

    /** Opens Talvek at this person's computer, which keeps its data and its line to the service for the next time. */
    async openPerson(name: string, options: WindowOptions = {}) {
      const computer = computers.get(name) ?? (await setUpComputer(folder, name, service.url, direct))
      computers.set(name, computer)
      const { main, userData, line } = computer
      const window = await openWindow({ main, userData, size: { width: 1240, height: 800 }, ...options })
      windows.add(window)
      await window.page.locator(`#${LAUNCH_OVERLAY_ID}`).waitFor({ state: 'detached' })
      return {
        ...window,
        line,
        /** As a press on it in another program does. */
        openLink: (link: string) => startShell({ main, userData, args: [link] }).exited,
      }
    },

    async close() {
      await Promise.all([...windows].map((window) => window.kill()))
      for (const { line } of computers.values()) line.close()
      await service.close()
      rmSync(folder, { recursive: true, force: true, maxRetries: 5 }) // a killed window may still be writing
    },
  }
}

type Computer = Awaited<ReturnType<typeof setUpComputer>>

async function setUpComputer(folder: string, name: string, serviceUrl: string, direct = false) {
  const home = join(folder, 'computers', name)
  const line = await openLine(serviceUrl)
  cpSync(join(folder, 'app'), join(home, 'app'), { recursive: true })
  cpSync(join(folder, 'desktop-dist'), join(home, 'desktop-dist'), { recursive: true })

  // The page knows one address of the service: here it is this computer's own line.
  const scripts = join(home, 'desktop-dist/assets')
  const named = direct ? [] : readdirSync(scripts).filter((entry) => entry.endsWith('.js'))
  for (const file of named) {
    const text = readFileSync(join(scripts, file), 'utf8')
    if (text.includes(serviceUrl)) writeFileSync(join(scripts, file), text.replaceAll(serviceUrl, line.url))
  }
  return { main: join(home, 'app/main.js'), userData: join(home, 'data'), line }
}

/** A cable between one computer and the service, websockets included, which a test can pull out and put back. */
async function openLine(serviceUrl: string) {
  const { hostname, port } = new URL(serviceUrl)
  const ends = new Set<Socket>()
  let isCut = false

  const server = createServer((near) => {
    if (isCut) return void near.destroy()
    const far = connect(Number(port), hostname)
    for (const [end, other] of [
      [near, far],
      [far, near],
    ]) {
      ends.add(end)
      end.pipe(other)
      end.on('error', () => {}) // what breaks here is told by 'close'
      end.on('close', () => {
        ends.delete(end)
        other.destroy()
      })
    }
  })
  await new Promise<void>((resolve) => void server.listen(0, '127.0.0.1', resolve))

  function cut() {
    isCut = true
    for (const end of ends) end.destroy()
  }
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    cut,
    mend: () => void (isCut = false),
    close() {
      cut()
      server.close()
    },
  }
}

/** Goes through the first screens as a newcomer does, in any language. */
export async function register(page: Page, person: { login: string; password: string; name: string }) {
  const { login, password, name } = person
  for (const [field, text] of [
    ['username', login],
    ['new-password', password],
    ['given-name', name],
  ]) {
    await page.locator(`input[autocomplete=${field}]`).fill(text)
    await page.keyboard.press('Enter')
  }
  await page.getByTestId('desktop-conversation-sidebar').waitFor()
}
