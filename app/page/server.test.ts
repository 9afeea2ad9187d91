/*
 * Starts the real page server over a tiny page and talks to it by HTTP. The temporary folder is
 * also the user data folder, so the remembered port lasts for one test and a later `serve()` in
 * that test finds it. `secret` lies one level above `webRoot`, where a path that escapes would
 * reach it.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { createServer, request } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { startPageServer } from './server.ts'

let directory: string
let webRoot: string
beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), 'talvek-page-'))
  webRoot = join(directory, 'page')
  mkdirSync(join(webRoot, 'assets'), { recursive: true })
  writeFileSync(join(webRoot, 'index.html'), '<body>page')
  writeFileSync(join(webRoot, 'assets/main-1a2b.js'), 'script')
  writeFileSync(join(directory, 'secret'), 'secret')
})
afterEach(() => rmSync(directory, { recursive: true }))

/**
 * The added word shows which answers went through `dress`: the page does, the script doesn't.
 */
const serve = () => startPageServer({ webRoot, userData: directory, dress: (html) => `${html}, dressed` })

/** Sends the path as it stands; `fetch` would tidy it first. */
function get(origin: string, path: string) {
  return new Promise<string>((resolve, reject) => {
    request(origin, { path }, (response) => {
      let body = ''
      response.on('data', (text) => (body += text))
      // A missing header prints as `undefined`, which is why the refusals below contain that word.
      response.on('end', () => resolve(`${response.statusCode} ${response.headers['cache-control']} ${body}`))
    })
      .on('error', reject)
      .end()
  })
}

// `/assets` is a folder and so gets the page. `/..%2Fsecret` becomes `../secret` once decoded,
// `/%E0%A4%A` can't be decoded, and `/%00` makes the file lookup throw. The page is asked for
// again last, to show that the server outlives the refusals.
test('serves the page for every route, its files for ever, and nothing outside', async () => {
  const server = await serve()
  const page = '200 no-store <body>page, dressed'
  for (const [path, answer] of [
    ['/', page],
    ['/chat/42?panel=people', page],
    ['/assets', page],
    ['/assets/main-1a2b.js', '200 public, max-age=31536000, immutable script'],
    ['/..%2Fsecret', '403 undefined Forbidden'],
    ['/%2e%2e%2f%2e%2e%2fetc/passwd', '403 undefined Forbidden'],
    ['/%E0%A4%A', '403 undefined Forbidden'],
    ['/%00', '403 undefined Forbidden'],
    ['/', page],
  ])
    expect(await get(server.origin, path), path).toBe(answer)
  server.close()
})

test('the page keeps its address over restarts, also after a run in which somebody else held it', async () => {
  const first = await serve()
  first.close()
  const port = Number(new URL(first.origin).port)
  expect(port).toBeGreaterThan(1024)
  expect(port).toBeLessThan(32_768)

  const squatter = createServer().listen(port, '127.0.0.1')
  // Without this wait the second server might take the port first, and no clash would be tested.
  await new Promise((resolve) => squatter.once('listening', resolve))
  expect((squatter.address() as AddressInfo).port).toBe(port)
  const second = await serve()
  expect(second.origin).not.toBe(first.origin)
  second.close()
  await new Promise((resolve) => squatter.close(resolve))

  // The second run used another port without remembering it, so the third returns to the first
  // one.
  const third = await serve()
  expect(third.origin).toBe(first.origin)
  third.close()
})
