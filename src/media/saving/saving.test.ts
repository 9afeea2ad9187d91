/*
 * Checks saving by way of the desktop shell. A fake shell stands in the global scope for each test
 * and records what it is handed, while `answer` replaces `fetch` so that the media come from
 * memory. The tests follow a file from its source to the shell, and check that bad sources and a
 * shell that fails end in an error.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import type { DesktopBridge } from '../../lib/bridge.ts'
import { saveDocument, saveFile, saveMediaToLibrary } from './index.ts'

const saveMedia = vi.fn<DesktopBridge['saveMedia']>()
beforeEach(() => {
  // The reset also drops the 'failed' answer that one of the cases below sets.
  saveMedia.mockReset().mockResolvedValue('saved')
  vi.stubGlobal('ruvoDesktop', { saveMedia })
})
afterEach(() => vi.unstubAllGlobals())

const CACHED = 'ruvo-media://cache/a/b'
/**
 * Headers given by a case come last, so they win over the type.
 */
const answer = (body: BodyInit, type: string, headers = {}) =>
  vi.stubGlobal('fetch', async () => new Response(body, { headers: { 'content-type': type, ...headers } }))

test('a photo goes to the shell with the type that its source tells', async () => {
  // Capitals and the parameter after the semicolon must be gone when the shell gets the type.
  answer('abc', 'Image/JPEG; charset=binary')
  expect(await saveMediaToLibrary(CACHED)).toBe('saved')
  expect(saveMedia).toHaveBeenCalledWith({ bytes: new TextEncoder().encode('abc'), mimeType: 'image/jpeg' })
})

// The third item is a pattern. An empty answer may fail for want of a body or for want of bytes,
// so either message will do. The stated length of 104857601 is one byte over the limit of 100 *
// 1024 ** 2.
test.each<[string, () => unknown, string]>([
  ['of another kind', () => answer('<svg/>', 'image/svg+xml'), 'Unsupported media format'],
  ['that is empty', () => answer('', 'image/png'), 'Media unavailable|Empty media'],
  ['said to be huge', () => answer('a', 'image/png', { 'content-length': '104857601' }), 'Media unavailable'],
  [
    'that the shell could not write',
    () => (answer('a', 'image/png'), saveMedia.mockResolvedValue('failed')),
    'save_failed',
  ],
])('a file %s is a failure', async (_, prepare, error) => {
  prepare()
  await expect(saveMediaToLibrary(CACHED)).rejects.toThrow(new RegExp(error))
})

test('reading ends as soon as there is too much', async () => {
  let sent = 0
  const endless = new ReadableStream({
    // Each part has 16 MiB, so the seventh brings the sum to 112 MiB and passes the limit of 100.
    // The stream never closes by itself: without that check the reading wouldn't end.
    pull: (stream) => stream.enqueue(new Uint8Array(2 ** 24).fill((sent += 1))),
  })
  answer(endless, 'video/mp4')
  await expect(saveMediaToLibrary(CACHED)).rejects.toThrow('Media too large')
  // Leaves some room for parts that were queued ahead of the reader.
  expect(sent).toBeLessThan(10)
})

test('large files are copied by the shell, short texts handed over under a name that every system takes', async () => {
  await saveFile(CACHED, 'Отчёт.pdf')
  expect(saveMedia).toHaveBeenLastCalledWith({
    uri: CACHED,
    fileName: 'Отчёт.pdf',
    mimeType: 'application/pdf',
  })
  const bytes = new TextEncoder().encode('a;b')
  // A colon in a document's name becomes an underscore, while `saveFile` refuses a bad name
  // outright.
  await saveDocument(bytes, 'a:b.csv')
  expect(saveMedia).toHaveBeenLastCalledWith({ bytes, fileName: 'a_b.csv', mimeType: 'text/csv' })
  await expect(saveFile(CACHED, '../x')).rejects.toThrow('file_name_invalid')
})
