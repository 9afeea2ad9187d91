// What the shell promises to any page, tried on a page of a few lines in a real window.
import { cpSync, mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { buildShell } from '../app/build.ts'
import { channels, LAUNCH_OVERLAY_ID, WINDOW_HIDDEN } from '../src/lib/bridge.ts'
import { storageKeys } from '../src/page/storage/keys.ts'
import { openWindow, startShell } from './window.ts'
import type { WindowOptions } from './window.ts'

/**
 * The tests share this one built shell. main names a file that exists once beforeAll has run, and
 * each test starts its own process from it.
 */
const folder = mkdtempSync(join(tmpdir(), 'talvek-shell-'))
const main = join(folder, 'app/main.js')
const ACCOUNT = 'a'.repeat(64)
const PICTURE = 'b'.repeat(64)

beforeAll(async () => {
  await buildShell({ outDir: join(folder, 'app') })
  // The page lies beside the app folder, not in it. The test of a failing start relies on that
  // when it copies the app folder alone.
  mkdirSync(join(folder, 'desktop-dist'))
  writeFileSync(
    join(folder, 'desktop-dist/index.html'),
    `<!doctype html><html><head><title>Talvek</title></head>
    <body><div id="root"><p>page</p></div><script>ruvoDesktop.ready()</script></body></html>`,
  )
})
afterAll(() => rmSync(folder, { recursive: true }))

/** Opens the window and waits until the launch screen has given way to the page. */
async function openPage(options: WindowOptions = {}) {
  const window = await openWindow({ main, ...options })
  // The root is asked for too, because a document that has not loaded yet has no overlay either
  // and would pass at once.
  await window.page.waitForFunction(
    (overlay) => document.getElementById('root') && !document.getElementById(overlay),
    LAUNCH_OVERLAY_ID,
  )
  return window
}

/** A page of somebody else's, in a frame of ours. */
async function embed(page: Page) {
  // Port 0 lets the system choose a free one. The server is an origin of its own, which makes the
  // frame foreign to the page.
  const foreign = createServer((_, response) => response.end('<p>player')).listen(0, '127.0.0.1')
  // The port can be read once the server listens, not before.
  await new Promise((resolve) => foreign.once('listening', resolve))
  const address = `http://127.0.0.1:${(foreign.address() as AddressInfo).port}/player`
  await page.evaluate(async (src) => {
    const frame = document.createElement('iframe')
    frame.src = src
    document.body.append(frame)
    await new Promise((resolve) => frame.addEventListener('load', resolve))
  }, address)
  // The frame has loaded by now and needs no further answer.
  foreign.close()
  return page.frame({ url: address })!
}

test('the page gets one object with twelve members; a foreign frame gets nothing but refusals', async () => {
  const window = await openPage()
  const { page } = window
  // The order counts as well: a member that is added, dropped or moved fails here.
  expect(await page.evaluate(() => Object.keys(ruvoDesktop!))).toEqual([
    'platform',
    'ready',
    'takeCloudLink',
    'onCloudLink',
    'requestCallPermissions',
    'setupPermissions',
    'saveMedia',
    'cache',
    'setUpdateBusy',
    'secureGet',
    'secureSet',
    'secureRemove',
  ])
  expect(await page.evaluate(() => [typeof require, typeof process].join())).toBe('undefined,undefined')
  // Stored before the frame asks, so that the null it gets is a refusal and not an empty store.
  await page.evaluate(() => ruvoDesktop!.secureSet('key', 'secret'))

  await embed(page)
  // Calls the channel directly in the frame's name, so the handlers themselves are tried, not just
  // whether the object is there.
  const ask = (channel: string, ...args: unknown[]) => window.invokeFrom('/player', channel, ...args)
  expect(await ask(channels.secureGet, 'key')).toBeNull()
  await ask(channels.secureSet, 'key', 'overwritten')
  await ask(channels.secureRemove, 'key')
  // The frame's attempts to overwrite and remove raise no error, so the value still standing is
  // the proof that they did nothing.
  expect(await page.evaluate(() => ruvoDesktop!.secureGet('key'))).toBe('secret')
  expect(await ask(channels.takeCloudLink)).toBeNull()
  expect(await ask(channels.callPermissions, 'audio')).toBe(false)
  expect(await ask(channels.setupPermissions)).toBe(false)
  expect(await ask(channels.saveMedia, {})).toBe('failed')
  // The cache refuses with an error, where the channels above answer with null, false or "failed".
  await expect(ask(channels.cache, { op: 'open', actor: ACCOUNT })).rejects.toThrow('cache_request_denied')
  await window.quit()
})

test('keys, storage and cached media outlive a restart; media shows in the page and can be saved', async () => {
  const first = await openPage()
  // The function runs in the page and sees nothing of this module, so the name of the key travels
  // as an argument.
  await first.page.evaluate(async (theme) => {
    localStorage[theme] = 'dark'
    await ruvoDesktop!.secureSet('identity', 'ключ')
  }, storageKeys.theme)
  const savePicture = async ([account, id]: string[]) => {
    const token = String(await ruvoDesktop!.cache({ op: 'open', actor: account }))
    // Two different sides, so that width and height cannot be mixed up unnoticed when the picture
    // is read back as 7 by 5.
    const canvas = new OffscreenCanvas(7, 5)
    canvas.getContext('2d')
    const bytes = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())
    const params = [id, 'room', 'image/png', bytes.length, 1, 0, null]
    // The bytes are stored first, then the record that describes them under the same id and with
    // the same length.
    await ruvoDesktop!.cache({ op: 'putFile', token, id: id, bytes })
    await ruvoDesktop!.cache({ op: 'batch', token, writes: [{ statement: 'putMedia', params }] })
  }
  await first.page.evaluate(savePicture, [ACCOUNT, PICTURE])
  await first.quit()
  // Read after the shell has quit. The stored key must not be legible in the file.
  expect(readFileSync(join(first.userData, 'talvek/secure-store.json'), 'utf8')).not.toContain('ключ')

  // The same data folder makes this a restart of the first shell and not a fresh one.
  const second = await openPage({ userData: first.userData })
  expect(await second.page.evaluate((theme) => localStorage[theme], storageKeys.theme)).toBe('dark')
  expect(await second.page.evaluate(() => document.documentElement.className)).toBe('dark') // as the launch screen was
  expect(await second.page.evaluate(() => ruvoDesktop!.secureGet('identity'))).toBe('ключ')
  const chosen = join(first.userData, 'chosen.png')
  // The answer is laid ready before saveMedia asks where to put the file.
  await second.answerDialog(chosen)
  const shown = await second.page.evaluate(
    async ([account, id]) => {
      // A token is asked for anew, since the first one belonged to a process that has ended.
      const token = String(await ruvoDesktop!.cache({ op: 'open', actor: account }))
      const image = new Image()
      image.src = String(await ruvoDesktop!.cache({ op: 'file', token, id: id }))
      // decode rejects if the bytes are no picture, and once it is through the natural size is
      // known.
      await image.decode()
      const saved = await ruvoDesktop!.saveMedia({ uri: image.src, fileName: 'picture.png' })
      return [image.naturalWidth, image.naturalHeight, saved]
    },
    [ACCOUNT, PICTURE],
  )
  expect(shown).toEqual([7, 5, 'saved'])
  // A PNG begins with one byte that is no letter, followed by these three letters.
  expect(readFileSync(chosen).subarray(1, 4).toString()).toBe('PNG')
  await second.quit()
})

test('a second start hands its link over and ends; closing hides, quitting quits, whether the page answers or not', async () => {
  const window = await openPage({ args: ['talvek://bots'] })
  const { page, userData } = window
  expect(await page.evaluate(() => ruvoDesktop!.takeCloudLink())).toBe('/bots')
  // A link is handed out once: the second asking finds nothing.
  expect(await page.evaluate(() => ruvoDesktop!.takeCloudLink())).toBeNull()

  await expect.poll(() => window.isShown()).toBe(true) // nobody closes what they don't see yet
  const isHidden = () => page.evaluate((mark) => document.documentElement.hasAttribute(mark), WINDOW_HIDDEN)
  await window.close()
  expect(await window.isShown()).toBe(false)
  await expect.poll(isHidden).toBe(true)
  // Not awaited here, because it resolves when the second start below delivers its link.
  const arrived = page.evaluate(() => new Promise<string>((resolve) => ruvoDesktop!.onCloudLink(resolve)))
  await page.evaluate(() => 0) // the page listens by now
  // The same data folder leads the second start to the running shell. It ends with code 0, and the
  // link shows up in the first window, which comes back into view.
  expect(await startShell({ main, userData, args: ['talvek://c/news_room'] }).exited).toBe(0)
  expect(await arrived).toBe('/c/news_room')
  expect(await window.isShown()).toBe(true)
  await expect.poll(isHidden).toBe(false)

  // This goodbye never settles, so quitting has to get by without the page's answer. The void
  // keeps evaluate from trying to hand the function back.
  await page.evaluate(() => void (globalThis.talvekSayGoodbye = () => new Promise(() => {})))
  await window.trayItem('Выход')
  expect(await window.exited).toBe(0)
})

test('links leave for the browser, other schemes go nowhere, and the page stays', async () => {
  const window = await openPage()
  const { page } = window
  const address = page.url()
  await page.evaluate(() => {
    open('https://talvek.example/new')
    open('file:///etc/passwd')
    location.href = 'https://talvek.example/here'
  })
  // Three addresses were tried and two arrive: the file address is the one left out. The order in
  // which they arrive is not fixed, hence the sorting below.
  await expect.poll(() => window.openedLinks()).toHaveLength(2)
  expect((await window.openedLinks()).toSorted()).toEqual([
    'https://talvek.example/here',
    'https://talvek.example/new',
  ])
  expect(page.url()).toBe(address)
  expect(await page.evaluate(() => document.body.innerText)).toContain('page')

  // A player's link opens when somebody presses it, and nothing else does by itself.
  const player = await embed(page)
  // Playwright runs this as though somebody had pressed something. The first open uses that press
  // up, so the second comes unasked.
  await player.evaluate(() => {
    for (const name of ['pressed', 'unasked']) open(`https://player.example/${name}`)
  })
  // The two links from before and the pressed one; a fourth would break the count.
  await expect.poll(() => window.openedLinks()).toHaveLength(3)
  expect((await window.openedLinks()).at(-1)).toBe('https://player.example/pressed')
  await window.quit()
})

test('a start that fails says why and ends; one that is broken off just ends', async () => {
  // The copy has no desktop-dist beside its app folder, so this shell finds no page to show.
  cpSync(join(folder, 'app'), join(folder, 'without-page/app'), { recursive: true })
  const failing = startShell({ main: join(folder, 'without-page/app/main.js') })
  // A failed start also ends with 0, so the log is what tells it from a good one.
  expect(await failing.exited).toBe(0)
  expect(failing.logs.join()).toContain('Desktop bundle is missing.')

  const brokenOff = startShell({ main })
  // An answer shows that the process is up, and the quit then follows without waiting for a window
  // or page.
  await brokenOff.ask('debuggerAddress')
  brokenOff.ask('quit').catch(() => {}) // it may be gone before it answers
  expect(await brokenOff.exited).toBe(0)
  expect(brokenOff.logs).toEqual([])
})

test('the self-check tells in one line that the page came up, and leaves nothing behind', async () => {
  // Compared before and after, so folders that earlier runs left in the shared temporary directory
  // don't matter.
  const left = () => readdirSync(tmpdir()).filter((name) => name.startsWith('ruvo-desktop-smoke-'))
  const before = left()
  const userData = mkdtempSync(join(folder, 'data-'))
  const shell = startShell({ main, userData, env: { RUVO_DESKTOP_SMOKE: '1' } })
  expect(await shell.exited).toBe(0)
  // Other output is let through, but the comparison with a list of one demands exactly one report
  // line.
  const lines = shell.logs.filter((line) => line.startsWith('RUVO_DESKTOP_SMOKE='))
  expect(lines.map((line) => JSON.parse(line.slice(line.indexOf('=') + 1)))).toEqual([
    {
      title: 'Talvek',
      hasContent: true,
      hasRoot: true,
      route: '/',
      hasLaunchOverlay: false,
      desktopPlatform: 'windows',
      hasWebRtc: true,
      hasMediaDevices: true,
      hasDesktopBridge: true,
    },
  ])
  expect(left()).toEqual(before)
  // The check must not write into the data folder it was given either.
  expect(readdirSync(userData)).toEqual([])
})
