/*
 * Takes files through their whole life by way of the `media-access` function and the addresses
 * that it hands out. `prepare-upload` gives one address for each part, the bytes are put there
 * directly, `complete-upload` closes the upload, and `download` gives reading addresses to those
 * who may see the file. Anna and Boris share a chat, and Eve is the outsider. The service gets a
 * directory of its own, because the last test reads its key and its stored files.
 */
import { randomBytes } from 'node:crypto'
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Service, startService } from '../index.ts'
import { directChat, done, message, type Person, refusal, register } from './person.ts'

/**
 * The size of a full part, which the service must report as `chunkSize`. One byte more needs a
 * second part.
 */
const PART = 4_194_320

let directory: string
let service: Service
let anna: Person
let boris: Person
let eve: Person
let chat: string

beforeAll(async () => {
  directory = await mkdtemp(join(tmpdir(), 'talvek-media-'))
  service = await startService({ directory })
  ;[anna, boris, eve] = await Promise.all([
    register(service, 'anna'),
    register(service, 'boris'),
    register(service, 'eve'),
  ])
  chat = await directChat(anna, boris)
})
afterAll(async () => {
  await service.close()
  await rm(directory, { recursive: true, force: true })
})

const ask = ({ client }: Person, action: string, body: object = {}) =>
  client.functions.invoke('media-access', { body: { action, ...body } })
/**
 * Gives the bare status, since `fetch` does not throw on a refusal and the tests compare refusals
 * with successes.
 */
const put = (url: string, body: Uint8Array<ArrayBuffer>) =>
  fetch(url, { method: 'PUT', body }).then(({ status }) => status)
/**
 * Undefined when the person may not see the file: the call itself succeeds, but the list lacks the
 * item.
 */
const urlsOf = async (person: Person, path: string) => {
  const { items } = await done(ask(person, 'download', { paths: [path], fileChunks: 1 }))
  return (items as { urls: string[]; byteSize: number }[])[0]
}
/**
 * Chat and message id together make the path, `chat/id`, so a file is bound to its message before
 * that message exists.
 */
const document = (id: string, byteSize: number) => ({
  scope: 'attachment',
  conversationId: chat,
  messageId: id,
  mediaKind: 'document',
  contentType: 'application/octet-stream',
  byteSize,
  fileChunks: 1,
})

test('a file in parts goes on where it stopped, and only who sees the message gets it', async () => {
  // 4,194,320 + 1,000 bytes: one full part and a short second one.
  const bytes = randomBytes(PART + 1000)
  const row = message(anna, chat)
  const plan = document(row.id, bytes.length)
  const { path, uploadUrls, chunkSize } = await done(ask(anna, 'prepare-upload', plan))
  expect({ path, chunkSize, parts: uploadUrls.length }).toEqual({
    path: `${chat}/${row.id}`,
    chunkSize: PART,
    parts: 2,
  })

  expect(await put(uploadUrls[0], bytes.subarray(0, PART))).toBe(200)
  // The second part is still missing, so the upload cannot be closed yet.
  expect(await refusal(ask(anna, 'complete-upload', { path }))).toMatchObject({ status: 409 })
  // days later, with new addresses: the first part is still there
  const again = await done(ask(anna, 'prepare-upload', plan))
  // The same plan leads to the same upload. Only the second part is sent, and closing succeeds
  // with the first one from before.
  expect(await put(again.uploadUrls[1], bytes.subarray(PART))).toBe(200)
  expect(await done(ask(anna, 'complete-upload', { path }))).toEqual({ ok: true })

  // Boris is in the chat, but no message points to the file yet, and so he gets nothing.
  expect(await urlsOf(boris, path)).toBeUndefined()
  await done(
    anna.client
      .from('messages')
      .insert({ ...row, attachment_path: path, attachment_nonce: 'x', attachment_aad: 'x' }),
  )
  expect(await urlsOf(eve, path)).toBeUndefined()
  const { urls, byteSize } = await urlsOf(boris, path)
  expect(byteSize).toBe(bytes.length)
  // `Promise.all` keeps the order of the addresses, so joining the parts gives the file again,
  // whichever arrives first.
  const parts = await Promise.all(
    urls.map(async (url) => Buffer.from(await (await fetch(url)).arrayBuffer())),
  )
  expect(Buffer.concat(parts).equals(bytes)).toBe(true)

  // Ranges count within the part, and both ends are included: `10-19` is ten bytes, as is
  // `subarray(10, 20)`. The last byte has the index `PART - 1`, so a range from `PART` on is past
  // the end and gives 416.
  const ranges: [string, number, Buffer][] = [
    ['bytes=10-19', 206, bytes.subarray(10, 20)],
    ['bytes=-5', 206, bytes.subarray(PART - 5, PART)],
    [`bytes=${PART}-`, 416, Buffer.alloc(0)],
  ]
  for (const [Range, status, expected] of ranges) {
    const answer = await fetch(urls[0], { headers: { Range } })
    expect([answer.status, Buffer.from(await answer.arrayBuffer())]).toEqual([status, expected])
  }
})

test('an address opens one part of one size, one way, until its end', async () => {
  const bytes = randomBytes(100)
  const { uploadUrls, path } = await done(
    ask(anna, 'prepare-upload', document(crypto.randomUUID(), bytes.length)),
  )
  const url = new URL(uploadUrls[0])
  // Works on a copy, so each attempt differs from the good address in one thing only.
  const changed = (change: (url: URL) => void) => {
    const other = new URL(url)
    change(other)
    return other.href
  }
  // One more than the end that was granted, with the rest of the address as it was.
  const later = String(Number(url.searchParams.get('exp')) + 1)
  // The entries run one after another. The bad attempts come before the good one, which shows that
  // they have not spoilt the address, and reading comes last, when the part is stored and 403
  // cannot just mean that it is missing.
  expect({
    otherSize: await put(url.href, bytes.subarray(1)),
    longerLife: await put(
      changed(({ searchParams }) => searchParams.set('exp', later)),
      bytes,
    ),
    otherPart: await put(
      changed((url) => (url.pathname = url.pathname.replace(/0$/, '1'))),
      bytes,
    ),
    outside: await put(
      changed((url) => (url.pathname = '/media/v1/..%2f..%2fkeys.json/0')),
      bytes,
    ),
    asMeant: await put(url.href, bytes),
    reading: (await fetch(url)).status,
  }).toEqual({ otherSize: 403, longerLife: 403, otherPart: 403, outside: 403, asMeant: 200, reading: 403 })
  // Being in the chat is not enough to close an upload that Anna began.
  expect(await refusal(ask(boris, 'complete-upload', { path }))).toMatchObject({ status: 404 })
})

test('what nobody may upload is refused with a sentence', async () => {
  const id = crypto.randomUUID()
  const photo = {
    scope: 'profile-avatar',
    path: `profiles/${boris.id}/${id}.jpg`,
    contentType: 'image/jpeg',
    byteSize: 10,
  }
  // Anna takes this id first; the case in which Boris asks for the same one depends on it.
  await done(ask(anna, 'prepare-upload', document(id, 10)))
  // `constructor` is a name that every plain object inherits, so a careless lookup of the kind
  // would find something. The sizes lie just above what is taken: 6,291,457 is one byte over 6 ×
  // 1,048,576.
  const cases: [Person, object, number][] = [
    [eve, document(crypto.randomUUID(), 10), 403],
    [boris, document(id, 10), 403], // Anna began it
    [anna, document('../../keys', 10), 400],
    [anna, { ...document(crypto.randomUUID(), 83_886_080 + 400), mediaKind: 'video' }, 413],
    [anna, { ...document(crypto.randomUUID(), 10), mediaKind: 'constructor' }, 413],
    [anna, photo, 403],
    [boris, { ...photo, byteSize: 6_291_457 }, 413],
    [eve, { ...photo, scope: 'group-avatar', path: `groups/${chat}/${id}.jpg` }, 403],
  ]
  for (const [person, body, status] of cases) {
    const answer = await refusal(ask(person, 'prepare-upload', body))
    // The error must begin with a capital Cyrillic letter and go on, as a sentence for people does
    // and a bare code does not.
    expect([answer?.status, answer?.error]).toEqual([status, expect.stringMatching(/^[А-Я].+/)])
  }
})

test('a photo that a profile shows survives its deletion, and goes when it is replaced', async () => {
  // All the steps of a new photo. Only the last one makes the profile show it, and thereby stop
  // showing the one before.
  const upload = async () => {
    const path = `profiles/${anna.id}/${crypto.randomUUID()}.jpg`
    const bytes = randomBytes(50)
    const body = { scope: 'profile-avatar', path, contentType: 'image/jpeg', byteSize: bytes.length }
    const { uploadUrls } = await done(ask(anna, 'prepare-upload', body))
    await put(uploadUrls[0], bytes)
    await done(ask(anna, 'complete-upload', { path }))
    await done(anna.client.from('profiles').update({ avatar_path: path }).eq('id', anna.id).select('id'))
    return path
  }
  const first = await upload()
  // The call succeeds but the file stays, because the profile still shows it.
  await done(ask(anna, 'delete', { paths: [first] }))
  const { urls } = await urlsOf(eve, first)
  expect((await fetch(urls[0])).headers.get('content-type')).toBe('image/jpeg')
  await upload()
  // The same request again, now that another photo has taken its place: this time the file goes.
  await done(ask(anna, 'delete', { paths: [first] }))
  expect(await urlsOf(eve, first)).toBeUndefined()
  // The address was handed out while the photo was shown, and it stops working together with the
  // file.
  expect((await fetch(urls[0])).status).toBe(403)

  // a page that was closed before it tidied up
  const last = await upload()
  const { serviceKey } = JSON.parse(await readFile(join(directory, 'keys.json'), 'utf8'))
  const headers = { apikey: serviceKey, Authorization: `Bearer ${serviceKey}` }
  const sweep = await fetch(`${service.url}/functions/v1/media-sweep`, { method: 'POST', headers })
  // The second photo was replaced but never deleted by the page. It is the one that the sweep
  // finds.
  expect(await sweep.json()).toEqual({ removed: 1 })
  // The first was deleted on request and the second swept, so only the third may be on the disk.
  const left = await readdir(join(directory, 'media', 'profiles', anna.id))
  expect(left).toEqual([last.split('/').at(-1)])
})
