/*
 * Runs the cache sessions against a real worker in a temporary directory and checks what survives
 * restarts, failed writes, a full disk and removals. A request function stands between the two,
 * and the tests steer it through shared variables to fail a request, report other free space or
 * merely watch what passes. Each start resets those variables but keeps the directory, so a
 * restart ends the faults and leaves the stored data. The helpers read the shared `cache`, so a
 * test that replaces or reselects the session has to assign the new one before using them.
 */
import { mkdtempSync, readdirSync, rmSync, truncateSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import { startCache, type Cache } from '../../../app/cache/index.ts'
import type { CacheRequest } from '../../lib/bridge.ts'
import type { Conversation, Message } from '../types.ts'
import { createCacheSessions, type CacheSessions, type LocalCache } from './index.ts'

let directory: string
let worker: Cache
let sessions: CacheSessions
let cache: LocalCache
/** Says which requests fail. */
let broken: (request: CacheRequest) => boolean
/**
 * Bytes to report as free; undefined lets the worker answer for itself.
 */
let freeSpace: number | undefined
/** How far the clock went on. */
let clock: number

beforeEach(async () => {
  directory = mkdtempSync(join(tmpdir(), 'talvek-sessions-'))
  await start()
})
afterEach(async () => {
  // The worker stops before its directory is removed, so that it doesn't work on files that are
  // going away.
  await worker.stop()
  rmSync(directory, { recursive: true })
})

async function start() {
  broken = () => false
  freeSpace = undefined
  clock = 0
  worker = startCache({ directory })
  // Asks `broken` about each request before passing it on, so a test may also use that function to
  // watch or count and return false.
  const request = async (asked: CacheRequest) => {
    if (broken(asked)) throw new Error('cache_operation_failed')
    return asked.op === 'freeSpace' && freeSpace !== undefined ? freeSpace : worker.request(asked)
  }
  sessions = createCacheSessions({ cache: request, now: () => Date.now() + clock })
  cache = (await sessions.selectLocalCacheActor('anna'))!
}
async function restart() {
  await worker.stop()
  await start()
}

/**
 * Counts from the real time and doesn't follow `clock`, which only the sessions see.
 */
const at = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString()
const message = (id: string, fields: Partial<Message> = {}): Message => ({
  id,
  conversationId: 'chat',
  senderId: 'anna',
  plaintext: id,
  kind: 'text',
  createdAt: at(-10),
  status: 'sent',
  ...fields,
})
const photo = (id: string, conversationId = 'chat') =>
  message(id, {
    conversationId,
    kind: 'image',
    attachment: { id, kind: 'image', mimeType: 'image/png', size: 3 },
  })
const conversation = (id: string): Conversation => ({
  id,
  type: 'direct',
  title: id,
  avatar: 'A',
  memberCount: 2,
  unreadCount: 0,
  updatedAt: at(-10),
  lastMessage: 'hello',
  members: [],
})
/**
 * Takes its place in the order when it is called, so entries have to be built in the order in
 * which they should be sent. The entry bears the id of its first message.
 */
const entry = (...messages: Message[]) => ({
  id: messages[0].id,
  room: 'chat',
  order: cache.nextOutboxOrder(),
  items: messages.map((queued) => ({ message: queued })),
})
const shown = async () => (await cache.page('chat')).map(({ id, status }) => `${id} ${status}`)
const isBatchWith = (request: CacheRequest, statement: string) =>
  request.op === 'batch' && request.writes.some((write) => write.statement === statement)

describe('after a restart', () => {
  test('what nobody sends any more has failed; what the outbox holds is still being sent', async () => {
    await cache.persist([], {
      chat: [message('a', { status: 'sending' }), message('b', { status: 'sending' }), message('c')],
    })
    await cache.putOutbox(entry(message('b')))
    // Nothing changes while the session runs: 'a' is given up only at the next start, when no
    // outbox entry is found for it.
    expect(await shown()).toEqual(['a sending', 'b sending', 'c sent'])
    await restart()
    expect(await shown()).toEqual(['a failed', 'b sending', 'c sent'])
  })

  test('a session that ran out has cost nothing, a sign-out leaves nothing', async () => {
    await cache.persist([conversation('chat')], { chat: [message('a')] })
    // Selecting nobody ends the session and keeps its data; only `clearLocalCache` below empties
    // the folder.
    await sessions.selectLocalCacheActor(null)
    cache = (await sessions.selectLocalCacheActor('anna'))!
    expect(await shown()).toEqual(['a sent'])

    await sessions.selectLocalCacheActor(null)
    await sessions.clearLocalCache('anna')
    expect(readdirSync(join(directory, 'local-cache-v1'))).toEqual([])
  })
})

describe('a cache that cannot remove what must go', () => {
  test('is replaced by an empty one that has the unsent messages, in their order', async () => {
    await cache.persist([], { chat: [message('secret')] })
    for (const id of ['1', '2', '3']) await cache.putOutbox(entry(message(id)))
    // Fails just the batches that contain this statement, so the cache can still be read and the
    // outbox still written.
    broken = (request) => isBatchWith(request, 'removeMessage')
    await expect(cache.removeMessage('secret')).rejects.toThrow()
    // This removal fails on the disk like the one before, yet '2' must not return: the new cache
    // is expected to hold only '1' and '3'.
    await cache.removeMessage('2').catch(() => {})

    const old = cache
    // Asked for at the same time, so that a caller who comes during the replacement gets the new
    // cache and not the old one or a second one.
    const [fresh, same] = await Promise.all([sessions.replaceLocalCache(old), sessions.getLocalCache('anna')])
    expect(same).toBe(fresh)
    expect(sessions.activeLocalCache()).toBe(fresh)
    // Whoever still holds the old cache is refused, so late writes can't go into it unnoticed.
    await expect(old.persist([], {})).rejects.toThrow('cache_session_changed')
    cache = fresh!
    expect(await shown()).toEqual([])
    expect((await cache.outbox()).map(({ id }) => id)).toEqual(['1', '3'])
  })

  test('loses no unsent message when the application ends in between', async () => {
    await cache.putOutbox(entry(message('1')))
    broken = ({ op }) => op === 'open' // the old one is gone, and no new one opens
    // Null says that there is no cache now. The restart lets `open` work again, and the unsent
    // message has to come from what was left on the disk.
    expect(await sessions.replaceLocalCache(cache)).toBeNull()
    await restart()
    expect((await cache.outbox()).map(({ id }) => id)).toEqual(['1'])
  })

  test('keeps the files of unsent messages, and a write that was under way', async () => {
    const ended = vi.fn()
    sessions.observeCacheEnds(ended)
    for (const id of ['unsent', 'received'])
      await cache.putMedia(id, 'chat', 'image/png', new Uint8Array(3), { pinned: id === 'unsent' })
    // Resolves as soon as the outbox write reaches the request function, not when it is done. The
    // replacement thus begins while that write is under way.
    await new Promise<void>((begun) => {
      broken = (request) => {
        if (isBatchWith(request, 'putOutbox')) begun()
        return false
      }
      void cache.putOutbox(entry(photo('unsent')))
    })
    cache = (await sessions.replaceLocalCache(cache))!
    expect(ended).toHaveBeenCalledTimes(1)
    expect((await cache.outbox()).map(({ id }) => id)).toEqual(['unsent'])
    expect(await cache.media('received', 'image/png')).toBeNull()
    const uri = await cache.media('unsent', 'image/png', 3)
    // The last two parts of the address are what `resolve` takes. Asking the worker shows that the
    // file itself is there, and not just an address for it.
    expect(await worker.resolve(...(uri!.split('/').slice(-2) as [string, string]))).toMatchObject({
      size: 3,
    })
  })
})

test('a full disk costs the files that can be had again, and is never taken for a broken cache', async () => {
  for (const id of ['queued', 'idle'])
    await cache.putMedia(id, 'chat', 'video/mp4', new Uint8Array(1), { pinned: id === 'queued' })
  broken = (request) => isBatchWith(request, 'putOutbox')
  freeSpace = 1000
  // False instead of an error: the entry isn't on the disk, but the next line still finds it
  // queued in memory.
  expect(await cache.putOutbox(entry(message('a')))).toBe(false)
  expect(cache.queued('a')).toBeTruthy()
  expect(await cache.media('queued', 'video/mp4')).toEqual(expect.any(String))
  // 'idle' was given up to make room, while the pinned 'queued' stayed.
  expect(await cache.media('idle', 'video/mp4')).toBeNull()
})

describe('with little space on the disk', () => {
  const GIB = 1024 ** 3
  const put = (id: string) => cache.putMedia(id, 'chat', 'image/png', new Uint8Array(3))
  const there = async (...ids: string[]) =>
    (await Promise.all(ids.map((id) => cache.media(id, 'image/png')))).map((uri) => uri !== null)

  test('files that were just looked at stay, so that photos on screen never chase each other away', async () => {
    await put('old')
    // Eleven minutes on, 'old' no longer counts as just looked at. The three files after it are
    // written at this later time, so each of them has to spare the others.
    clock = 11 * 60_000
    freeSpace = GIB
    for (const id of ['1', '2', '3']) await put(id)
    expect(await there('old', '1', '2', '3')).toEqual([false, true, true, true])
  })

  test('a file that could never fit costs no other', async () => {
    await put('old')
    clock = 11 * 60_000
    freeSpace = GIB
    // Gives no bytes at all, so the refusal can only come from the announced 2 GiB against 1 GiB
    // free; a stream that was read and ended early would fail as incomplete.
    const chunks = (async function* () {})()
    await expect(cache.putMediaStream('a', 'chat', 'x/y', 2 * GIB, chunks)).rejects.toThrow('cache_disk_full')
    expect(await there('old')).toEqual([true])
  })
})

describe('what was removed stays removed', () => {
  test('also when an answer from before is still on its way', async () => {
    await cache.persist([], { chat: [message('a')] })
    // Begun before the removal, so its answer may still name 'a'. That is why reconciling with it
    // must throw, and why storing 'a' afterwards shows nothing.
    const read = cache.beginHistoryRead('chat')
    await cache.removeMessage('a')
    await expect(cache.reconcileLiveMessageIds(read, ['a'])).rejects.toThrow('cache_history_changed')
    await cache.persist([], { chat: [message('a')] })
    expect(await shown()).toEqual([])

    // the service still has it, and nothing was removed since: it is back
    await cache.reconcileLiveMessageIds(cache.beginHistoryRead('chat'), ['a'])
    await cache.persist([], { chat: [message('a')] })
    expect(await shown()).toEqual(['a sent'])
  })

  test('with a cleared history, whatever was on its way before', async () => {
    // Taken before the room is cleared. A file that comes with this older epoch belongs to the
    // cleared history and is refused.
    const epoch = cache.roomEpoch('chat')
    await cache.removeRoom('chat')
    const file = cache.putMedia('a', 'chat', 'image/png', new Uint8Array(3), { roomEpoch: epoch })
    await expect(file).rejects.toThrow('cache_message_removed')
  })

  test('after a restart, also from the outbox', async () => {
    await cache.putOutbox({ ...entry(message('a'), message('b')), id: 'album' })
    // No outbox write succeeds from here on, so the stored album can't be rewritten without 'a'.
    // The restart must leave it out all the same and keep 'b'.
    broken = (request) => isBatchWith(request, 'putOutbox')
    await cache.removeMessage('a')
    await restart()
    expect((await cache.outbox()).flatMap(({ items }) => items.map((item) => item.message.id))).toEqual(['b'])
  })
})

test('a new retention reaches what is stored, and not what is written later', async () => {
  await cache.persist([], { chat: [message('a')] })
  // The limit lies one minute back. 'a' and 'late' are from ten minutes ago and fall before it,
  // although 'late' is stored only afterwards; 'new' lies a minute ahead and stays.
  await cache.setRetention('chat', at(-1))
  await cache.persist([], { chat: [message('late'), message('new', { createdAt: at(1) })] })
  expect(await shown()).toEqual(['new sent'])
  await cache.expire()
  expect(await cache.isRemoved('a')).toBe(true)
})

describe('files', () => {
  test('come back with their message, whole and in pieces, and go with it', async () => {
    const large = new Uint8Array(3 * 1024 ** 2 + 5).fill(9)
    const travelled: number[] = []
    broken = (request) => {
      // Measures the whole buffer and not the view on it: a small piece that dragged the large
      // buffer along would count in full. The sum must be 3 + 3145733 = 3145736 bytes.
      if ('bytes' in request) travelled.push(request.bytes.buffer.byteLength)
      return false
    }
    await cache.persist([], { chat: [photo('a')] })
    await cache.putMedia('a', 'chat', 'image/png', new Uint8Array([1, 2, 3]))
    const uri = await cache.putMedia('b', 'chat', 'video/mp4', large)
    expect(travelled.reduce((sum, size) => sum + size)).toBe(3 + large.length)
    const [{ attachment }] = await cache.page('chat')
    expect(attachment?.localUri).toBe(await cache.media('a', 'image/png', 3))
    // The third argument is the expected size; the file has 3 bytes, so asking for 4 finds
    // nothing.
    expect(await cache.media('a', 'image/png', 4)).toBeNull()
    expect(await cache.mimeForUri(uri)).toBe('video/mp4')

    const evicted: string[] = []
    sessions.observeCacheEvictions((gone) => evicted.push(gone))
    await cache.removeMessage('a')
    // Observers get the address that the message had borne, so that whoever still shows it can let
    // go.
    expect(evicted).toEqual([attachment?.localUri])
    expect(await cache.stats()).toEqual([{ kind: 'video', bytes: large.length, count: 1 }])
  })

  test('are asked for together, however many a page has', async () => {
    for (const count of [1, 20]) {
      const photos = Array.from({ length: count }, (_, index) => photo(`${count}-${index}`, `room-${count}`))
      for (const { id, conversationId } of photos)
        await cache.putMedia(id, conversationId, 'image/png', new Uint8Array([1, 2, 3]))
      await cache.persist([], { photos })
    }
    await restart() // it knows no address any more
    const asked: number[] = []
    broken = () => {
      // Counts into the last place of `asked`, so a zero has to be pushed before each page is
      // read.
      asked[asked.length - 1] += 1
      return false
    }
    for (const count of [1, 20]) {
      asked.push(0)
      const page = await cache.page(`room-${count}`)
      expect(page.filter(({ attachment }) => attachment?.localUri)).toHaveLength(count)
    }
    // Compares the two counts with each other, not with a fixed number: twenty photos may cost no
    // more requests than one.
    expect(asked[1]).toBe(asked[0])
  })

  test('that stop half-way leave nothing, and may be tried again', async () => {
    async function* pieces(...sizes: number[]) {
      for (const size of sizes) yield new Uint8Array(size)
    }
    const put = (chunks: AsyncIterable<Uint8Array>) =>
      cache.putMediaStream('a', 'chat', 'application/pdf', 10, chunks)
    // 4 + 4 = 8 falls short of the announced 10 and 4 + 8 = 12 goes past it; both count as
    // incomplete. Only 4 + 6 is accepted.
    await expect(put(pieces(4, 4))).rejects.toThrow('cache_write_incomplete')
    await expect(put(pieces(4, 8))).rejects.toThrow('cache_write_incomplete')
    expect(await cache.media('a', 'application/pdf')).toBeNull()
    expect(await put(pieces(4, 6))).toBe(await cache.media('a', 'application/pdf', 10))
  })

  test('that a crash cut short count as missing, and can be had again', async () => {
    const put = () => cache.putMedia('a', 'chat', 'image/png', new Uint8Array([1, 2, 3]))
    const uri = await put()
    const [token, id] = new URL(uri).pathname.split('/').slice(1)
    // Leaves 2 of the 3 bytes, as a write that was cut off would. Once `media` has noticed the
    // wrong size, the address no longer resolves either, until the file is put again under the
    // same one.
    truncateSync((await worker.resolve(token, id))!.filePath, 2)
    expect(await cache.media('a', 'image/png', 3)).toBeNull()
    expect(await worker.resolve(token, id)).toBeNull()
    await put()
    expect(await cache.media('a', 'image/png', 3)).toBe(uri)
  })

  test('that are in use outlive a clearing of their kind', async () => {
    for (const id of ['used', 'queued', 'idle'])
      await cache.putMedia(id, 'chat', 'video/mp4', new Uint8Array(1), { pinned: id === 'queued' })
    // Holds the file until `release` is called, unlike 'queued', which was pinned when it was
    // written.
    const release = cache.pin('used', 'video/mp4')
    await cache.clearMedia(['video'])
    expect(await Promise.all(['used', 'queued', 'idle'].map((id) => cache.media(id, 'video/mp4')))).toEqual([
      expect.any(String),
      expect.any(String),
      null,
    ])
    release()
  })

  test('copied for a message that never reached the outbox can be cleared after the next start', async () => {
    for (const id of ['unsent', 'cut short'])
      await cache.putMedia(id, 'chat', 'image/png', new Uint8Array(3), { pinned: true })
    await cache.putOutbox(entry(photo('unsent')))
    // Both files were pinned, but only 'unsent' has an outbox entry. After the restart that entry
    // is what protects a file, so 'cut short' can go.
    await restart()
    await cache.clearMedia(['image'])
    expect(await cache.media('unsent', 'image/png')).toBeTruthy()
    expect(await cache.media('cut short', 'image/png')).toBeNull()
  })
})
