/*
 * Checks the transfer code from the limits on attachments to the files held readable in memory.
 * Network, file source and media service are replaced by small fakes, while chunks are sealed and
 * opened by a real sealer. The upload tests share one pattern: a fake fails in a chosen way, and
 * the test then looks at the state or the number of calls left behind.
 */
import { afterEach, beforeAll, describe, expect, test, vi } from 'vitest'

import { createSealer, ready, WrongPlaceError } from '../crypto/index.ts'
import type { Attachment } from '../types.ts'
import { validateAttachment } from '../kinds/limits.ts'
import { createDecryptedMedia } from './decryptedMedia.ts'
import { decryptFileChunk, encryptFileChunk, newFileUpload } from './largeFiles/fileSealing.ts'
import { FILE_CHUNK_BYTES, fileChunkFormat } from './largeFiles/fileChunks.ts'
import { createFileUploads } from './largeFiles/fileUpload.ts'
import { fileMimeType, inferMediaMimeType } from './mimeTypes.ts'
import { uploadPart } from './partUpload.ts'
import { decodeDocumentText, documentMimeType } from './textDocuments.ts'
import type { MediaService } from './types.ts'

// The sealers are made inside the tests, so the crypto module's `ready` has to finish before the
// first of them.
beforeAll(ready)
// Runs after a failed test too, so the fake timers of the part upload test can't leak into others.
afterEach(() => void vi.useRealTimers())

const MIB = 1024 ** 2

// Null means accepted. The rows sit close to the limits: a video of exactly 80 MiB passes and one
// more byte is refused, a recording is one millisecond over ten minutes, and a video note has 33
// MiB where its refusal names 32.
test.each<[Partial<Attachment>, string | null]>([
  [{ kind: 'video', size: 80 * MIB }, null],
  [{ kind: 'video', size: 80 * MIB + 1 }, 'Не удалось подготовить файл. Выберите другой файл.'],
  [{ kind: 'audio', durationMs: 600_001 }, 'Не удалось подготовить запись. Выберите другую запись.'],
  [
    { kind: 'video', mimeType: 'video/mp4', videoNote: { version: 1 }, size: 33 * MIB },
    'Видеосообщение должно быть не длиннее 3 минут и не больше 32 МБ.',
  ],
  [{ kind: 'document', fileName: 'a.zip', size: 2048 * MIB }, null],
  [{ kind: 'document', fileName: '../a.zip', size: 1 }, 'Не удалось подготовить файл. Выберите его ещё раз.'],
  [{ kind: 'document', fileName: 'a.zip', size: 0 }, 'Не удалось подготовить файл. Выберите его ещё раз.'],
])('what may be sent: %o', (fields, refusal) => {
  const check = () => validateAttachment({ id: '1', mimeType: 'x/y', ...fields } as Attachment)
  if (refusal) expect(check).toThrow(refusal)
  else check()
})

test('a type comes from the name where that says more than the system', () => {
  expect(fileMimeType('report.PDF', 'application/x-download')).toBe('application/pdf')
  // This name has no dot, so the whole of it is looked up as an extension. It must miss the table,
  // and the given type comes back in lower case.
  expect(fileMimeType('constructor', 'Text/Markdown')).toBe('text/markdown')
  expect(fileMimeType('a.bin', 'not a type')).toBe('application/octet-stream')
  expect(inferMediaMimeType('audio', undefined, 'blob:x/voice.webm?t=1')).toBe('audio/webm')
  expect(inferMediaMimeType('video', undefined, 'clip')).toBe('video/mp4')
})

// The limit counts bytes, and each `x` is one byte, so the last two rows lie exactly on it and one
// above. The byte 0xff never occurs in UTF-8, whereas the row with a byte order mark, Cyrillic
// letters and a line break is a proper text.
test.each([
  ['', 'document_size'],
  ['a\0b', 'document_encoding'],
  [new Uint8Array([0xff]), 'document_encoding'],
  ['\uFEFFимя;возраст\r\n', null],
  ['x'.repeat(MIB), null],
  ['x'.repeat(MIB + 1), 'document_size'],
])('a text document is a text and nothing else (%#)', (content, refusal) => {
  const bytes = typeof content === 'string' ? new TextEncoder().encode(content) : content
  if (refusal) expect(() => decodeDocumentText(bytes)).toThrow(refusal)
  else decodeDocumentText(bytes)
  expect(documentMimeType('A.CSV')).toBe('text/csv')
  expect(() => documentMimeType('a.md')).toThrow('document_unsupported')
})

test('a chunk opens only as the part of the file that it was', async () => {
  const sealer = createSealer()
  // Three chunks: two full ones and a last one of a single byte.
  const size = 2 * FILE_CHUNK_BYTES + 1
  const key = new Uint8Array(32).fill(1)
  const file = { ...newFileUpload('chat', 'message', size), attachmentId: 'chat:message', size }
  const plain = new Uint8Array(FILE_CHUNK_BYTES).fill(5)
  const seal = () => encryptFileChunk(sealer, plain, key, file, 1)
  expect(Buffer.compare(await decryptFileChunk(sealer, await seal(), key, file, 1), plain)).toBe(0)
  // Chunks 0 and 1 have the same length, so nothing but the position can make this fail.
  await expect(decryptFileChunk(sealer, await seal(), key, file, 0)).rejects.toThrow('invalid tag')
  // Chunk 2 holds one byte of the file, so a full chunk can't be it. The refusal is thrown at
  // once, not as a rejected promise, hence the arrow function.
  expect(() => decryptFileChunk(sealer, plain, key, file, 2)).toThrow('file_chunk_incomplete')
  const other = { ...file, attachmentId: 'chat:other' }
  // Sealed beforehand, because the check below expects a synchronous throw and has no room for an
  // `await`.
  const sealed = await seal()
  expect(() => decryptFileChunk(sealer, sealed, key, other, 1)).toThrow(WrongPlaceError)

  const received = { id: '1', kind: 'document', mimeType: 'x/y', size, encryptedAad: file.aad } as const
  expect(fileChunkFormat(received)).toEqual({ version: 1, chunkSize: FILE_CHUNK_BYTES })
  // The `aad` was made for the true size, so a message that claims one byte more gets no chunk
  // format.
  expect(fileChunkFormat({ ...received, size: size + 1 })).toBeUndefined()
})

test.each([
  ['the same file goes on under its seal', 5, true],
  ['a file that was changed meanwhile gets another one', 6, false],
])('an upload that broke off: %s', async (_, later, staysTheSame) => {
  const size = 2 * FILE_CHUNK_BYTES
  // The byte that fills the whole file; changing it between the attempts stands for an edited
  // file.
  let content = 5
  const upload = createFileUploads({
    sealer: createSealer(),
    now: Date.now,
    openSource: async () => ({
      size,
      read: async (_at, length) => new Uint8Array(length).fill(content),
      close() {},
    }),
    media: {
      prepareAttachmentUpload: async () => ({
        path: 'path',
        uploadUrls: ['0', '1'],
        chunkSize: FILE_CHUNK_BYTES + 16,
      }),
      uploadMediaPart: async (url: string) => {
        // The first chunk always arrives. The second fails while the content is 5, which leaves
        // its digest in `sealing` for the next attempt.
        if (url === '1' && content === 5) throw new Error('offline')
      },
    } as unknown as MediaService,
  })
  const begun = newFileUpload('chat', 'message', size)
  let state = begun
  // Each attempt starts from what `save` kept last. Its failure is swallowed, since only the state
  // that remains matters here.
  const attempt = () =>
    upload({
      attachment: { id: 'message', kind: 'document', mimeType: 'x/y', size, localUri: 'blob:1' },
      state,
      current() {},
      save: async (next) => void (state = next),
      room: 'chat',
      id: 'message',
      key: new Uint8Array(32),
    }).catch(() => {})
  await attempt()
  // One chunk has arrived, and the second was sealed but not delivered.
  expect(state).toMatchObject({ next: 1, nonce: begun.nonce })
  content = later
  await attempt()
  // With 5 the digest matches `sealing` and the nonce stays, even though the second chunk fails
  // again. With 6 the digest differs, so the upload starts anew under another nonce: one nonce
  // must never seal two different contents.
  expect(state.nonce === begun.nonce).toBe(staysTheSame)
})

// The columns are the answers in order, the number of requests expected and the final error. A 0
// stands for a lost connection. In the last row the 200 must stay unused.
test.each([
  ['a busy service is asked four times', [503, 429, 503, 200], 4, null],
  ['a lost connection counts as busy', [0, 200], 2, null],
  ['a refusal is final', [403, 200], 1, 'Media upload failed (403)'],
])('uploading a part: %s', async (_, answers, asked, failure) => {
  vi.useFakeTimers()
  const left = [...answers]
  const fetch = vi.fn<typeof globalThis.fetch>(async () => {
    const status = left.shift()
    if (!status) throw new TypeError('fetch failed')
    return new Response(null, { status })
  })
  // Both outcomes are handled before the clock moves, so a rejection during the timers doesn't
  // count as unhandled.
  const upload = uploadPart(fetch, 'http://media', new Uint8Array(1), 'x/y').then(
    () => null,
    (error: Error) => error.message,
  )
  // Runs through the pauses between attempts without really waiting; four attempts would otherwise
  // take 5.4 seconds.
  await vi.runAllTimersAsync()
  expect(await upload).toBe(failure)
  expect(fetch).toHaveBeenCalledTimes(asked)
})

describe('readable files in memory', () => {
  const setUp = () => {
    const revoked: string[] = []
    return { revoked, held: createDecryptedMedia({ revoke: (uri) => revoked.push(uri) }) }
  }

  test('are opened once for all who ask', async () => {
    const { held, revoked } = setUp()
    const loader = vi.fn(async () => ({ uri: 'blob:1', size: 5 }))
    // The size is optional: without one nothing is compared, while 5 matches the loaded file and 6
    // does not.
    const restore = (size?: number) => held.restore('1', 'image/png', loader, size)
    expect(await Promise.all([restore(), restore(5)])).toEqual(['blob:1', 'blob:1'])
    expect(loader).toHaveBeenCalledTimes(1)
    await expect(restore(6)).rejects.toThrow('media_size_mismatch')
    // `blob:1` is still held for others, so releasing it revokes nothing; an address that isn't
    // held is revoked at once.
    held.releaseDecryptedAttachmentUri('blob:1')
    held.releaseDecryptedAttachmentUri('blob:other')
    expect(revoked).toEqual(['blob:other'])
  })

  test('never outlive the account that they were opened for', async () => {
    const { held, revoked } = setUp()
    const late = held.restore('1', 'image/png', async () => {
      // Clears while the file is still loading, so the address arrives too late: it has to be
      // revoked and must not be kept.
      held.clear()
      return { uri: 'blob:late', size: 1 }
    })
    await expect(late).rejects.toThrow('media_session_changed')
    expect(revoked).toEqual(['blob:late'])
    expect(held.get('1', 'image/png')).toBeUndefined()
  })
})
