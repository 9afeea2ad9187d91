/*
 * Runs the media handler and the saver against real files in a temporary folder, with the cache
 * and the dialog replaced by small fakes. The fake cache, `resolve`, answers one token and id with
 * whatever `media` holds at that moment, so a test can drop or exchange the cached file between
 * two steps. `directory` and `media` are made afresh for each test, and the saver writes beside
 * the cached file. Results are compared as short strings: status, range and body for the handler,
 * one word for the saver.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { ResolvedMedia } from '../cache/index.ts'
import { createMediaSaver } from './save.ts'
import { createMediaHandler } from './scheme.ts'

/**
 * Sixty-four hex digits, as `parseMediaAddress` demands; anything else would end in a 403 before
 * `resolve` is asked.
 */
const TOKEN = 'a'.repeat(64)
const ID = 'b'.repeat(64)
const ADDRESS = `ruvo-media://cache/${TOKEN}/${ID}`

let directory: string
let media: ResolvedMedia | null
// Each byte is the digit of its own offset, so a body of `234` proves that bytes 2 to 4 were sent.
// `size` must equal the real length, because both the handler and the saver check the file against
// it.
beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), 'talvek-media-'))
  const filePath = join(directory, 'cached')
  writeFileSync(filePath, '0123456789')
  media = { filePath, mime: 'video/mp4', size: 10 }
})
afterEach(() => rmSync(directory, { recursive: true }))
const resolve = async (token: string, id: string) => (token === TOKEN && id === ID ? media : null)

describe('reading a cached file by its address', () => {
  const handle = createMediaHandler({ resolve, isTrustedOrigin: (url) => url === 'http://127.0.0.1:20000' })
  // Gives status, `Content-Range` (or `-` where there is none) and body in one string, so that one
  // comparison covers all three.
  const read = async (headers: Record<string, string> = {}, address = ADDRESS, method = 'GET') => {
    const response = await handle(new Request(address, { headers, method }))
    return `${response.status} ${response.headers.get('content-range') ?? '-'} ${await response.text()}`
  }

  // With 10 bytes, `bytes=-3` starts at 10 - 3 = 7 and ends at 9, and `bytes=8-99` has its end cut
  // to 9. `bytes=-0` starts at 10, past the last byte, and is refused like a reversed range.
  test.each([
    ['', '200 - 0123456789'],
    ['bytes=0-', '206 bytes 0-9/10 0123456789'],
    ['bytes=2-4', '206 bytes 2-4/10 234'],
    ['bytes=8-99', '206 bytes 8-9/10 89'],
    ['bytes=-3', '206 bytes 7-9/10 789'],
    ['bytes=-99', '206 bytes 0-9/10 0123456789'],
    ['bytes=-0', '416 - '],
    ['bytes=10-', '416 - '],
    ['bytes=4-2', '416 - '],
    ['bytes=-', '416 - '],
    ['bytes=0-1,3-4', '416 - '],
  ])('range "%s" gives "%s"', async (range, answer) => {
    // The empty row sends no header at all: an empty `Range` header would count as a malformed
    // range and give 416.
    expect(await read(range ? { range } : {})).toBe(answer)
  })

  test('only our own page gets it, and only while the cache vouches for it', async () => {
    expect(await read({ origin: 'http://127.0.0.1:20000' })).toMatch(/^200/)
    expect(await read({ origin: 'http://127.0.0.1:2000' })).toMatch(/^403/)
    expect(await read({}, ADDRESS, 'POST')).toMatch(/^403/)
    // Each address is one step from the right one: a query, a `/..` that URL parsing resolves to a
    // path without the id, another host, and an id of 63 digits.
    for (const address of [
      `${ADDRESS}?x`,
      `${ADDRESS}/..`,
      ADDRESS.replace('cache', 'other'),
      ADDRESS.slice(0, -1),
    ])
      expect(await read({}, address), address).toMatch(/^403/)
    // The address is still well formed, so the answer changes from 403 to 404.
    media = null
    expect(await read()).toMatch(/^404/)
  })
})

describe('saving', () => {
  let trusted = true
  const caller = { isTrusted: () => trusted }
  const target = () => join(directory, 'saved.png')
  // Lists the whole folder, so a draft left behind by the saver would show up in the comparison.
  const files = () => readdirSync(directory).toSorted()

  /** A saver whose dialog is answered with the target, after `meanwhile` has happened. */
  const saver = (meanwhile = () => {}) => {
    // Set back here because the row in which the page is left ends with `false`.
    trusted = true
    return createMediaSaver({
      resolve,
      async showSaveDialog() {
        // Runs after the request has been checked and before anything is written, which is the gap
        // that the saver has to check again.
        meanwhile()
        return { canceled: false, filePath: target() }
      },
    })
  }
  const picture = { bytes: new Uint8Array([1, 2, 3]), mimeType: 'image/png' }
  const cached = { uri: ADDRESS, fileName: 'фото.png' }

  test('puts the bytes or the cached file where the person said, over what was there', async () => {
    expect(await saver()(caller, picture)).toBe('saved')
    expect([...readFileSync(target())]).toEqual([1, 2, 3])
    expect(await saver()(caller, cached)).toBe('saved')
    expect(readFileSync(target(), 'utf8')).toBe('0123456789')
    expect(files()).toEqual(['cached', 'saved.png'])
  })

  // A missing file or a size of 9 instead of 10 is noticed by `write` and gives `failed`. Lost
  // trust is noticed as soon as the dialog closes, before a draft is named, and gives `cancelled`.
  test.each<[string, () => void, string]>([
    ['the cached file is deleted', () => (media = null), 'failed'],
    ['another file takes its place', () => (media = { ...media!, size: 9 }), 'failed'],
    ['the page is left', () => (trusted = false), 'cancelled'],
  ])('saves nothing when %s while the dialog is open', async (_, meanwhile, answer) => {
    writeFileSync(target(), 'old')
    expect(await saver(meanwhile)(caller, cached)).toBe(answer)
    expect(readFileSync(target(), 'utf8')).toBe('old')
    expect(files()).toEqual(['cached', 'saved.png'])
  })

  test('one at a time', async () => {
    const save = saver()
    // Not awaited: the call marks the saver as busy before its first pause, so the second call
    // meets the mark. The third succeeds because the mark is cleared at the end.
    const first = save(caller, picture)
    expect(await save(caller, picture)).toBe('failed')
    expect(await first).toBe('saved')
    expect(await save(caller, picture)).toBe('saved')
  })

  // The direction sign U+202E is removed, while the joiner U+200D inside the emoji stays, as it is
  // no bidi control. `...` loses all its dots and falls back to `talvek`.
  test.each([
    ['Отчёт за май.pdf', 'Отчёт за май.pdf'],
    ['CON', '_CON'],
    ['nul.txt', '_nul.txt'],
    ['com¹ .log', '_com¹ .log'],
    ['console.log', 'console.log'],
    ['a.txt:evil.exe', 'a.txt_evil.exe'],
    ['what?*.txt', 'what__.txt'],
    ['invoice.exe. . ', 'invoice.exe'],
    ['photo\u202Egpj.exe', 'photogpj.exe'],
    ['👩\u200D🚀.png', '👩\u200D🚀.png'],
    ['...', 'talvek'],
  ])('a file sent as "%s" is offered as "%s"', async (fileName, offered) => {
    // Cancelling is enough, since only the name offered to the dialog matters here.
    const showSaveDialog = vi.fn(async () => ({ canceled: true, filePath: '' }))
    await createMediaSaver({ resolve, showSaveDialog })(caller, { uri: ADDRESS, fileName })
    expect(showSaveDialog).toHaveBeenCalledWith(expect.objectContaining({ defaultPath: offered }))
  })

  const text = (size: number, fileName?: string) => ({
    bytes: new Uint8Array(size),
    mimeType: 'text/csv',
    fileName,
  })
  // Sizes go one byte over their limits, 100 MiB for pictures and 1 MiB for texts. `Отчёт.CSV`
  // passes because endings are compared in lower case.
  test.each<[string, unknown, string]>([
    ['an unknown type', { ...picture, mimeType: 'image/tiff' }, 'failed'],
    ['nothing', { ...picture, bytes: new Uint8Array() }, 'failed'],
    ['too much', { ...picture, bytes: new Uint8Array(100 * 2 ** 20 + 1) }, 'failed'],
    ['a long text', text(2 ** 20 + 1), 'failed'],
    ['a text under its name', text(1, 'Отчёт.CSV'), 'saved'],
    ['a text with another ending', text(1, 'report.exe'), 'failed'],
    ['a text with a folder', text(1, '../report.csv'), 'failed'],
    ['a cached file named ".."', { uri: ADDRESS, fileName: '..' }, 'failed'],
    ['a file that is not cached', { uri: 'file:///etc/passwd', fileName: 'x' }, 'failed'],
    ['no payload', null, 'failed'],
  ])('%s', async (_, payload, answer) => {
    expect(await saver()(caller, payload)).toBe(answer)
  })
})
