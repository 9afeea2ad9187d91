// The stand-in against a small shell and page of its own (`fixture/`): what the real shell relies on.
import { existsSync, readlinkSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openWindow, startShell, type TalvekWindow, type WindowOptions } from '../../e2e/window.ts'

/**
 * The page's side of the bridge, as callbacks given to `evaluate` see it. They run in the browser,
 * so this type and the declarations below only inform the compiler.
 */
type Fixture = {
  platform: string
  invoke<T = unknown>(channel: string, ...args: unknown[]): Promise<T>
  onPushed(callback: (value: unknown) => void): () => void
}
declare const fixture: Fixture
declare const bridgeWasThere: string

const main = fileURLToPath(new URL('fixture/shell.ts', import.meta.url))
const open = (options: WindowOptions = {}) => openWindow({ main, ...options })

/**
 * Shared by every test but the last, which opens its own. The tests lean on their order: frames
 * added by one are still there for the next.
 */
let window: TalvekWindow
let stranger: Server
let strangerPort: number

beforeAll(async () => {
  // The body of each answer is the `referer` that arrived, so a frame's text shows which header
  // was really sent.
  stranger = createServer(({ headers }, response) => {
    response.setHeader('content-type', 'text/html')
    response.end(String(headers.referer))
  }).listen(0)
  window = await open()
  // Port 0 lets the system choose, and the choice can be read only once the server listens.
  strangerPort = (stranger.address() as AddressInfo).port
})

// Both may be unset when `beforeAll` failed halfway, hence the optional calls.
afterAll(async () => {
  await window?.quit()
  stranger?.close()
})

/**
 * Adds a frame to the page and returns its handle once it has loaded. The frame is found by its
 * exact address, so `url` must be written as the browser reports it and not be embedded already.
 */
async function embed(url: string, allow = '') {
  await window.page.evaluate(
    async ([src, permissions]) => {
      const frame = Object.assign(document.createElement('iframe'), { src, allow: permissions })
      // Listens before the frame is appended, or the event could pass unheard.
      const loaded = new Promise((resolve) => frame.addEventListener('load', resolve))
      document.body.append(frame)
      await loaded
    },
    [url, allow] as const,
  )
  return window.page.frames().find((frame) => frame.url() === url)!
}

test('the bridge is there before the page and carries values, functions and failures', async () => {
  const result = await window.page.evaluate(async () => {
    const pushed: unknown[] = []
    const stop = fixture.onPushed((value) => pushed.push(value))
    await fixture.invoke('push', 'first')
    // Stopping twice must do no harm, and 'second' must not reach `pushed`.
    stop()
    stop()
    await fixture.invoke('push', 'second')
    // A view that starts one byte into its buffer: the echo has to be [1, 2, 255], without the
    // leading 0 of the memory behind it.
    const bytes = new Uint8Array([0, 1, 2, 255]).subarray(1)
    // Not awaited yet, so that the bytes are overwritten below while the call is still under way.
    const sent = fixture.invoke<{ list: [null, undefined, { bytes: Uint8Array }]; text: string }>('echo', {
      list: [null, undefined, { bytes }],
      text: 'я "\\\0',
    })
    bytes.fill(9) // the page may use its memory again at once
    const { list, text } = await sent
    return {
      early: bridgeWasThere,
      pushed,
      list: [list[0], list[1], list[2].bytes instanceof Uint8Array, [...list[2].bytes]],
      text,
      failure: await fixture.invoke('fail').catch(String),
      lost: await fixture.invoke('echo', new Date()).catch(String),
    }
  })
  // `String` puts "Error: " before the message of a rejected call. A `Date` is no value the bridge
  // carries, so that call has to fail instead of arriving as something else.
  expect(result).toEqual({
    early: 'object',
    pushed: ['first'],
    list: [null, undefined, true, [1, 2, 255]],
    text: 'я "\\\0',
    failure: "Error: Error invoking remote method 'fail': Error: cache_unavailable",
    lost: expect.stringContaining('TypeError'),
  })
})

test('a long file is not overtaken by what was said after it', async () => {
  const order = await window.page.evaluate(async () => {
    const done: string[] = []
    // A name is noted when its answer comes, so `done` holds the order of the answers, not of the
    // calls.
    const say = (name: string, value: unknown) => fixture.invoke('trusted', value).then(() => done.push(name))
    // Both calls start in the same turn, the one with 8 << 20 = 8,388,608 bytes first.
    await Promise.all([say('file', { bytes: new Uint8Array(8 << 20).fill(1) }), say('word', 'hi')])
    return done
  })
  expect(order).toEqual(['file', 'word'])
})

test('the shell learns from the browser who speaks', async () => {
  await embed(`http://127.0.0.1:${strangerPort}/near`)
  await embed(`http://localhost:${strangerPort}/far`) // runs in a process of its own
  // This one shares the page's origin, so the refusal below can't come from comparing origins
  // alone.
  await embed(`${window.page.url()}inner`)
  expect(await window.page.evaluate(() => fixture.invoke('trusted'))).toBe(true)
  for (const place of ['/near', '/far', '/inner']) {
    const frame = window.page.frames().find((one) => one.url().endsWith(place))!
    expect(await frame.evaluate(() => typeof fixture)).toBe('undefined')
    // Even without a bridge in the frame, a call made in its name has to be told apart from the
    // page's own, which got `true` above.
    expect(await window.invokeFrom(place, 'trusted')).toBe(false)
  }
})

test('the shell decides about permissions, headers and where links lead', async () => {
  const { page } = window
  // Gives a text either way, the stream's or the error's name, because neither object could leave
  // the browser whole.
  const camera = () =>
    navigator.mediaDevices.getUserMedia({ video: true }).then(String, (error) => error.name)
  // The `allow` attribute hands the camera on to the frame, so the refusal below is the shell's
  // and not the missing attribute's.
  const frame = await embed(`http://localhost:${strangerPort}/embed/video`, 'camera')
  // The server repeats the `referer` it received: the shell has put this address in place of the
  // page's own.
  expect(await frame.textContent('body')).toBe('https://app.example/')
  expect(await frame.evaluate(camera)).toBe('NotAllowedError')
  expect(await page.evaluate(camera)).toBe('[object MediaStream]')
  expect(
    await page.evaluate(async () => (await navigator.permissions.query({ name: 'geolocation' })).state),
  ).toBe('denied')

  const before = page.url()
  await page.evaluate(() => {
    self.open('https://example.org/opened')
    location.href = 'https://example.org/followed'
  })
  // Only the address from `self.open` is handed out. The one set through `location.href` is
  // neither opened nor followed, so the page stays where it was.
  await expect.poll(() => window.openedLinks()).toEqual(['https://example.org/opened'])
  expect(page.url()).toBe(before)
  expect(page.context().pages()).toHaveLength(1)
})

test("the shell's own scheme fills images, fetches, and players that seek", async () => {
  const result = await window.page.evaluate(async () => {
    const image = Object.assign(new Image(), { crossOrigin: 'anonymous' })
    image.src = 'ruvo-media://cache/icon.svg'
    await image.decode()
    const canvas = document.createElement('canvas')
    canvas.getContext('2d')!.drawImage(image, 0, 0)
    // Throws if the image came without permission for other origins, since drawing it would then
    // have tainted the canvas.
    canvas.toDataURL()
    // Both ends of a range count, so 0-3 is four bytes: '<svg'.
    const part = await fetch('ruvo-media://cache/icon.svg', { headers: { range: 'bytes=0-3' } })
    const player = new Audio('ruvo-media://cache/long.wav')
    player.muted = true
    await player.play()
    // Jumps to a minute before the end, which a player that only read on from the start would not
    // reach soon.
    player.currentTime = player.duration - 60
    await new Promise((resolve) => player.addEventListener('seeked', resolve))
    player.pause()
    const ranges = await fixture.invoke<number[]>('ranges')
    return {
      width: image.naturalWidth,
      part: [part.status, await part.text()],
      farthest: Math.max(...ranges),
    }
  })
  // Leaves `farthest` open here, so that the next line can compare it and show the number when it
  // fails.
  expect(result).toEqual({ width: 24, part: [206, '<svg'], farthest: expect.any(Number) })
  expect(result.farthest).toBeGreaterThan(100_000_000)
})

test('the context menu edits the field under the pointer', async () => {
  const field = window.page.locator('textarea')
  await field.fill('old')
  await window.page.click('p', { button: 'right' })
  expect(await window.menuItems()).toEqual([])
  await field.click({ button: 'right' })
  // Nothing is selected yet, so there is nothing to cut. After `selectAll` the same entry has to
  // be enabled.
  await expect.poll(() => window.menuItems()).toContainEqual({ label: 'cut', enabled: false })
  await window.menuItem('selectAll')
  await field.click({ button: 'right' })
  await expect.poll(() => window.menuItems()).toContainEqual({ label: 'cut', enabled: true })
  await window.menuItem('cut')
  expect(await field.inputValue()).toBe('')
  await window.menuItem('paste')
  await window.menuItem('paste')
  // The cut text stays on the clipboard, and the second paste goes in behind the first.
  expect(await field.inputValue()).toBe('oldold')
})

test('a hidden page goes on without the focus, and comes back when its notice is clicked', async () => {
  const { page } = window
  // Closing only hides the window: the page still runs what follows.
  await window.close()
  const hidden = await page.evaluate(async () => {
    let ticks = 0
    const timer = setInterval(() => ticks++, 20)
    await new Promise((resolve) => setTimeout(resolve, 1_000))
    clearInterval(timer)
    // Both notices carry the same tag, so the second replaces the first and only Boris is left to
    // click.
    const notices = ['Anna', 'Boris'].map((body) => new Notification('Call', { body, tag: 'call' }))
    notices[1].addEventListener('click', () => {
      focus() // does nothing for a hidden window
      self.open('/')
    })
    return { ticks, state: document.visibilityState, focus: document.hasFocus() }
  })
  expect(hidden).toEqual({ ticks: expect.any(Number), state: 'visible', focus: false })
  expect(hidden.ticks).toBeGreaterThan(20) // a slowed page ticks once a second
  expect(await window.isShown()).toBe(false)

  const latest = { title: 'Call', body: 'Boris', tag: 'call', silent: false }
  await expect.poll(() => window.notices()).toEqual([latest])
  await window.clickNotice(0)
  await page.waitForFunction(() => document.hasFocus())
  expect(await window.isShown()).toBe(true)
})

test('one shell for each directory, also after a kill; its page storage and sealed texts stay', async () => {
  const first = await open()
  const { userData } = first
  // Page storage belongs to an origin, port included: the third shell must serve its page on the
  // same port to find the draft.
  const env = { FIXTURE_PORT: new URL(first.page.url()).port }
  const sealed = await first.page.evaluate(async () => {
    localStorage.setItem('draft', 'half a sentence')
    return [...(await fixture.invoke<Uint8Array>('seal', 'секрет'))]
  })

  // Started on a directory in use, the second shell passes its arguments to the first and ends
  // with 0.
  const second = startShell({ main, userData, args: ['talvek://bots'] })
  expect(await second.exited).toBe(0)
  expect(await first.page.evaluate(() => fixture.invoke('heard'))).toEqual(['talvek://bots'])

  // The link's target ends in a hyphen and the browser's process number. A host name may hold
  // hyphens too, so the last piece counts: 'my-host-4711' gives 4711. It is read before the kill,
  // while it still names the first browser.
  const browser = Number(readlinkSync(join(userData, 'talvek/SingletonLock')).split('-').at(-1))
  await first.kill()
  const third = await open({ userData, env })
  expect(existsSync(`/proc/${browser}/exe`)).toBe(false) // nothing outlives the shell
  const kept = await third.page.evaluate(
    async (bytes) => [localStorage.getItem('draft'), await fixture.invoke('open', new Uint8Array(bytes))],
    sealed,
  )
  expect(kept).toEqual(['half a sentence', 'секрет'])
  expect(await third.quit()).toBe(0)
})
