/*
 * Has a real headless Chromium fill in and send forms of a small local site, and compares what the
 * person is told with what the site received. The site notes the path of each request in `asked`
 * and each posted form in `sent`. A `prepare` call returns a stage and a token, which `submit`,
 * `resume` or `cancel` then take. Service, site, browser and room are shared, and the last test
 * takes the browser's address out of the environment, so it has to stay last. Without a Chromium
 * the tests are skipped.
 */
import { type ChildProcess, spawn } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { BrowserAction, BrowserReply } from '../supabase/functions/_brain/rules/wire.ts'
import type { Platform } from '../supabase/functions/_platform/platform.ts'
import { visit } from '../supabase/functions/browser-action/site.ts'
import { findChromium } from '../dev/runtime/find-chromium.ts'
import { type Service, startService } from '../dev/service/index.ts'
import { aiRoom } from '../dev/service/tests/aiRoom.ts'
import { done, type Person, refusal, register } from '../dev/service/tests/person.ts'

// Macs and Windows have the shell's own runtime, which can't stand in for a browser
const program = findChromium()

let service: Service
let anna: Person
let room: string
let site: Server
let address: string
let browser: ChildProcess
let profile: string
/**
 * Decoded bodies of posted forms. Tests that compare the whole list empty it first, as it outlives
 * each of them.
 */
const sent: string[] = []
/**
 * Not emptied between tests: `/moving` recognises its first visit by counting itself here.
 */
const asked: string[] = []

const page = (body: string) => `<!doctype html><meta charset="utf-8"><title>Водоканал</title><body>${body}`
const inputs =
  '<label>Лицевой счёт <input name="account"></label><label>Показание <input name="reading"></label>'
/**
 * A form without an action posts to its own path and is told that the reading was accepted.
 * `/silent` posts to `/nothing`, whose answer confirms nothing. `/guarded` has the right inputs
 * beside a captcha, and `/other` has no input that the draft could fill.
 */
const pages: Record<string, string> = {
  '/plain': `<form method="post">${inputs}<button>Передать</button></form>`,
  '/silent': `<form method="post" action="/nothing">${inputs}<button>Передать</button></form>`,
  '/guarded': `<form method="post">${inputs}<div class="g-recaptcha">Я не робот</div><button>Передать</button></form>`,
  '/other': '<form method="post"><input name="phone"><button>Передать</button></form>',
}

beforeAll(async () => {
  if (!program) return
  profile = await mkdtemp(join(tmpdir(), 'talvek-browser-'))
  // Port 0 lets the browser pick a free port, so its address has to be read from what it prints.
  const switches = ['--headless', '--no-sandbox', '--disable-gpu', '--remote-debugging-port=0']
  browser = spawn(program, [...switches, `--user-data-dir=${profile}`, 'about:blank'])
  // Listens right after the start, so the line is caught while the rest is set up, and is awaited
  // at the end. Output that doesn't match leaves `url` undefined, and a later match changes
  // nothing, as a promise settles once.
  const listening = new Promise<string>((resolve) => {
    browser.stderr!.on('data', (said: Buffer) => {
      const [, url] = /listening on (ws:\S+)/.exec(said.toString()) ?? []
      if (url) resolve(url)
    })
  })
  site = createServer((request, response) => {
    response.setHeader('Content-Type', 'text/html')
    // Noted before any answer, so a visit to `/moving` finds itself in the list: the count is 1 at
    // the first and 2 at the second.
    asked.push(request.url!)
    if (request.url === '/moving') {
      // to its own form as long as somebody looks, then to somebody else's
      const isFirst = asked.filter((path) => path === '/moving').length === 1
      // The same server and port under another host name, which makes it another site to a
      // browser.
      const elsewhere = address.replace('127.0.0.1', 'localhost')
      return response.writeHead(302, { Location: `${isFirst ? address : elsewhere}/plain` }).end()
    }
    if (request.url === '/moved') return response.writeHead(302, { Location: '/inside' }).end()
    if (request.method !== 'POST') return response.end(page(pages[request.url!] ?? ''))
    // The body is read to its end before the answer goes out, so `sent` holds the form by the time
    // the browser sees the next page.
    void text(request).then((form) => {
      sent.push(decodeURIComponent(form))
      response.end(page(request.url === '/nothing' ? 'Главная' : 'Показание принято'))
    })
  })
  await new Promise<void>((resolve) => site.listen(0, '127.0.0.1', resolve))
  address = `http://127.0.0.1:${(site.address() as AddressInfo).port}`
  service = await startService()
  anna = await register(service, 'anna')
  room = (await aiRoom(service, anna, [])).room
  Object.assign(process.env, { TALVEK_BROWSER_URL: await listening, TALVEK_LOCAL_ADDRESSES: '1' })
})
afterAll(async () => {
  if (!program) return
  await service.close()
  site.closeAllConnections()
  site.close()
  // The listener is there before the kill, so the exit can't be missed. The profile goes after
  // that, since a running browser still writes into it.
  const gone = new Promise((resolve) => browser.on('exit', resolve))
  browser.kill()
  await gone
  await rm(profile, { recursive: true, force: true, maxRetries: 5 })
})

/**
 * Reads `address` when called, so it works once `beforeAll` has set it. Its title differs from
 * that of the served pages, which shows whose title a reply carries.
 */
const draft = (path: string): BrowserAction => ({
  kind: 'utility_submission',
  provider: 'Водоканал',
  siteUrl: address + path,
  siteTitle: 'Вода',
  fields: [
    { key: 'account', label: 'Лицевой счёт', value: '1234567890', sensitive: true },
    { key: 'reading', label: 'Показание', value: '512', sensitive: false },
  ],
  missingFields: [],
})
const call = (action: string, body: object) =>
  anna.client.functions.invoke<BrowserReply & { confirmationToken: string }>('browser-action', {
    body: { action, conversationId: room, ...body },
  })

test.skipIf(!program).each([
  ['/plain', 'ready', 'submitted'],
  ['/silent', 'ready', 'uncertain'],
  ['/guarded', 'human_required', 'uncertain'],
  ['/other', 'human_required', 'uncertain'],
])('a form at %s is %s, and sent once at most: %s', async (path, stage, end) => {
  sent.length = 0
  const seen = await done(call('prepare', { draft: draft(path) }))
  // The account is marked sensitive, so of 1234567890 the last four digits come back, while the
  // reading 512 comes back whole. The title is the page's own and not the draft's.
  expect(seen).toMatchObject({
    stage,
    siteTitle: 'Водоканал',
    fields: [{ value: '••••7890' }, { value: '512' }],
  })
  expect(sent).toEqual([])
  const { confirmationToken } = seen
  const action = stage === 'ready' ? 'submit' : 'resume'
  expect(await done(call(action, { confirmationToken }))).toMatchObject({ stage: end })
  // The same token a second time gets the same stage, and the list below shows that no second form
  // has left.
  expect(await done(call(action, { confirmationToken }))).toMatchObject({ stage: end })
  // `/silent` is in the first case, too: its form did arrive once, and "uncertain" speaks of the
  // answer. After `human_required` nothing was posted at all.
  expect(sent).toEqual(stage === 'ready' ? ['account=1234567890&reading=512'] : [])
})

test.skipIf(!program)('a form is sent to the site that was shown, and to no other', async () => {
  sent.length = 0
  const { stage, confirmationToken } = await done(call('prepare', { draft: draft('/moving') }))
  expect(stage).toBe('ready')
  expect(await refusal(call('submit', { confirmationToken }))).toMatchObject({ status: 409 })
  // The second visit ended at `/plain` under the other host name. The browser did open that form,
  // and the empty `sent` shows that it posted nothing there.
  expect(asked.slice(-2)).toEqual(['/moving', '/plain'])
  expect(sent).toEqual([])
})

test.skipIf(!program)('a site leads the browser nowhere that it may not go by itself', async () => {
  // Just the one method that is needed here, reading the live environment. Should `visit` use more
  // of the platform, this has to grow with it.
  const platform = { setting: (name: string) => process.env[name] } as Platform
  const open = (path: string) =>
    visit(
      platform,
      address + path,
      (page) => page.title(),
      async ({ pathname }) => pathname !== '/inside',
    )
  expect(await open('/plain')).toBe('Водоканал')
  await expect(open('/moved')).rejects.toThrow('Сайт не открылся.')
  expect(asked).toContain('/moved')
  // The redirect is stopped before its target is requested: `/moved` was asked for, `/inside` was
  // not.
  expect(asked).not.toContain('/inside')
})

test.skipIf(!program)('what was cancelled is never sent, and without a browser nothing begins', async () => {
  const { confirmationToken } = await done(call('prepare', { draft: draft('/plain') }))
  await done(call('cancel', { confirmationToken }))
  expect(await refusal(call('submit', { confirmationToken }))).toMatchObject({ status: 409 })
  // Taken away after the cancelled draft has been tried, as that one needs a browser to be
  // prepared. The change works on the running service, so the address is looked up for each call.
  delete process.env['TALVEK_BROWSER_URL']
  expect(await refusal(call('prepare', { draft: draft('/plain') }))).toMatchObject({
    status: 400,
    error: 'К сервису пока не подключён браузер для агентов.',
  })
  const session = { name: 'Вода', siteUrl: 'https://example.org' }
  // This one succeeds as a call and carries its error in the reply, so it goes through `done` and
  // not `refusal`.
  expect(await done(call('session_create', session))).toEqual({ error: expect.stringMatching(/недоступны/) })
})
