/*
 * Checks the cache from outside, by sending requests to a real worker that keeps its files in a
 * temporary folder. Each test starts with a new worker and an open account for ALICE. `token`
 * holds the session, and the helpers read it at the moment of the call, so a test that opens again
 * must store the new token before it uses them. The tests about damage and earlier files close the
 * session, change `cache.db` directly, open again and compare what is left.
 */
import { createHash } from 'node:crypto'
import { existsSync, mkdtempSync, readdirSync, rmSync, statSync, truncateSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import type { CacheWrite, SqlValue } from '../../src/lib/bridge.ts'
import type { ReadStatement, WriteStatement } from '../../src/lib/local-cache-sql.ts'
import { startCache } from './index.ts'
import type { Cache } from './index.ts'

/**
 * Accounts and file ids must both be 64 hexadecimal characters, so ALICE and BOB also serve as
 * file ids below.
 */
const ALICE = 'a'.repeat(64)
const BOB = 'b'.repeat(64)
const FILE = 'f'.repeat(64)
/**
 * These go in as parameters and row values. The expiry check in the worker's `resolve` reads the
 * real clock instead, which they don't move.
 */
const NOW = '2030-01-01T00:00:00.000Z'
const LATER = '2031-01-01T00:00:00.000Z'

let directory: string
let cache: Cache
let token: string

beforeEach(async () => {
  directory = mkdtempSync(join(tmpdir(), 'talvek-cache-'))
  cache = startCache({ directory })
  token = (await cache.request({ op: 'open', actor: ALICE })) as string
})
// The worker has to end before its folder goes, or it could still hold or write files there.
afterEach(async () => {
  await cache.stop()
  rmSync(directory, { recursive: true })
})

const all = (statement: ReadStatement, ...params: SqlValue[]) =>
  cache.request({ op: 'all', token, statement, params }) as Promise<Record<string, unknown>[]>
/**
 * Only builds the entry; nothing is written until it goes through `batch`.
 */
const write = (statement: WriteStatement, ...params: SqlValue[]): CacheWrite => ({ statement, params })
const batch = (...writes: CacheWrite[]) => cache.request({ op: 'batch', token, writes })
/**
 * Reads the JSON in the `data` column. A row without that column makes `JSON.parse` throw, so the
 * test fails instead of comparing nothing.
 */
const records = async (rows: Promise<Record<string, unknown>[]>) =>
  (await rows).map((row) => JSON.parse(String(row.data)))

/**
 * Repeats the layout that `startCache` and `open` make: the versioned root, then a folder for each
 * account.
 */
const account = (...path: string[]) => join(directory, 'local-cache-v1', ALICE, ...path)

describe('history', () => {
  // The expiry is stored twice, in its column and inside the JSON, because the retention test
  // reads it back from the JSON.
  const message = (id: string, created: string, expires: string | null = null, room = 'room') =>
    write('putMessage', id, room, created, expires, JSON.stringify({ id, expiresAt: expires }))

  test('pages walk through every message once, in both directions, also where many share an instant', async () => {
    // Three instants with five messages each, read in pages of four, so pages end in the middle of
    // a group. Backwards the first page is 2-4 to 2-1, and the second must start with 2-0, which
    // has the same time as the cursor.
    const times = ['2029-01-01T00:00:00.000Z', '2029-01-01T00:00:00.001Z', '2029-01-02T00:00:00.000Z']
    const order = times.flatMap((time, at) =>
      Array.from({ length: 5 }, (_, i) => ({ id: `${at}-${i}`, time })),
    )
    // Written newest first, so the forward walk can't pass merely by giving rows in the order they
    // were put in. The message in the other room must not turn up in either walk.
    await batch(
      ...order.toReversed().map(({ id, time }) => message(id, time)),
      message('x', NOW, null, 'other'),
    )

    for (const [statement, expected, start] of [
      ['page', order.toReversed(), { id: '~', time: '9999' }],
      ['pageAfter', order, { id: '', time: '' }],
    ] as const) {
      const walked: string[] = []
      let cursor: { id: string; time: string } | undefined = start
      while (cursor) {
        const rows = await records(all(statement, 'room', NOW, cursor.time, cursor.time, cursor.id, 4))
        walked.push(...rows.map((row) => row.id))
        // The 15 messages come as pages of 4, 4, 4 and 3. The fifth page is empty and has no last
        // row, so `find` gives undefined and the loop ends.
        cursor = order.find(({ id }) => id === rows.at(-1)?.id)
      }
      expect(walked).toEqual(expected.map(({ id }) => id))
    }
  })

  test('what has expired is neither shown nor kept', async () => {
    // The first message expires at exactly NOW, which pins the boundary: an expiry equal to the
    // present counts as expired.
    await batch(message('gone', '2029', NOW), message('stays', '2029', LATER))
    expect(await records(all('page', 'room', NOW, '9999', '9999', '~', 9))).toMatchObject([{ id: 'stays' }])
    expect(await all('expiredMessages', NOW)).toMatchObject([{ id: 'gone' }])
  })

  test('a new retention reaches everything of its room but what has expired or still waits to be sent', async () => {
    // Built by hand because `message` stores no status, and the status is what sets this one apart
    // from `live`.
    const waiting = { id: 'waiting', status: 'failed', expiresAt: null }
    // A batch runs its writes in order, so the retention stands last, where it finds the four
    // messages already stored.
    await batch(
      message('old', '2029', '2029-12-31T00:00:00.000Z'),
      message('live', '2029'),
      write('putMessage', 'waiting', 'room', '2029', null, JSON.stringify(waiting)),
      message('elsewhere', '2029', null, 'other'),
      write('retentionMessages', LATER, LATER, 'room', NOW),
    )
    const expiryOf = async (id: string) => (await records(all('message', id)))[0].expiresAt
    expect(await Promise.all(['old', 'live', 'waiting', 'elsewhere'].map(expiryOf))).toEqual([
      '2029-12-31T00:00:00.000Z',
      LATER,
      null,
      null,
    ])
  })

  test('an expired preview leaves the rest of its conversation alone', async () => {
    const chat = { title: 'Аня', lastMessage: 'тайна', lastMessageKind: 'text', lastMessageExpiresAt: NOW }
    await batch(write('putConversation', 'c', JSON.stringify(chat)), write('expireConversationPreviews', NOW))
    // `toEqual` would fail on extra fields, so this also shows that the kind and the expiry of the
    // preview are gone, not just its text.
    expect(await records(all('conversations'))).toEqual([{ title: 'Аня', lastMessage: 'Защищённый чат' }])
  })
})

test('a request that is wrong anywhere fails and changes nothing', async () => {
  // Stands first in several batches whose second write fails. The empty outbox at the end shows
  // that it was rolled back with them.
  const good = write('putOutbox', 'x', 'room', '{}', 1)
  // Functions rather than promises, so each request starts only when its turn comes and its
  // rejection is awaited at once. The counts lie one above the limits of 2000 writes and 16
  // parameters, and `constructor` would be found by a plain property lookup.
  const wrong: [string, () => Promise<unknown>][] = [
    ['2001 writes', () => batch(...Array.from({ length: 2001 }, () => good))],
    ['a read among writes', () => batch(good, { statement: 'outbox', params: [] })],
    ['a write where reads belong', () => all('removeMessage' as ReadStatement, 'x')],
    ['a name that every object has', () => all('constructor' as ReadStatement)],
    ['17 parameters', () => all('outbox', ...Array.from({ length: 17 }, () => 1))],
    ['a boolean', () => batch(good, write('putOutbox', 'y', 'room', '{}', true as never))],
    ['a broken constraint', () => batch(good, write('putOutbox', 'y', null, '{}', 1))],
    ['a path for an id', () => cache.request({ op: 'putFile', token, id: '../x', bytes: new Uint8Array(1) })],
  ]
  // The caller sees the same message whichever inner check threw, so nothing can be told from it
  // but the failure.
  for (const [what, run] of wrong) await expect(run(), what).rejects.toThrow('cache_operation_failed')
  expect(await all('outbox')).toEqual([])
})

test('a file grows in order, appears only when whole, and outlives a restart only with its row', async () => {
  const bytes = new Uint8Array([1, 2, 3])
  const append = (offset: number) => cache.request({ op: 'appendFile', token, id: FILE, offset, bytes })
  const finish = (size: number) => cache.request({ op: 'finishFile', token, id: FILE, size })
  await cache.request({ op: 'beginFile', token, id: FILE })
  await append(0)
  // The draft already holds three bytes and an offset must equal its present size, so a repeated
  // chunk is refused instead of being added twice.
  await expect(append(0)).rejects.toThrow()
  await append(3)
  // Six bytes are there, not five. The refusal leaves the draft in place, so finishing with the
  // right size still works below.
  await expect(finish(5)).rejects.toThrow()
  expect(await cache.request({ op: 'file', token, id: FILE })).toBeNull()
  expect(await finish(6)).toBe(`ruvo-media://cache/${token}/${FILE}`)
  expect(statSync(account('media', FILE)).mode & 0o777).toBe(0o600)

  // The bytes are whole, but `resolve` also wants a row in the media table with the same size.
  expect(await cache.resolve(token, FILE)).toBeNull()
  await batch(write('putMedia', FILE, 'room', 'image/png', 6, 1, 0, null))
  expect(await cache.resolve(token, FILE)).toEqual({
    filePath: account('media', FILE),
    mime: 'image/png',
    size: 6,
  })

  // Leaves a whole file without a row and an unfinished draft. Opening the account again sweeps
  // both away and keeps the one file that has a row.
  await cache.request({ op: 'putFile', token, id: BOB, bytes })
  await cache.request({ op: 'beginFile', token, id: ALICE })
  await cache.request({ op: 'open', actor: ALICE })
  expect(readdirSync(account('media'))).toEqual([FILE])
})

test('opening another account removes the first, whose addresses stop working', async () => {
  await batch(write('putMedia', FILE, 'room', 'image/png', 1, 1, 0, null))
  await cache.request({ op: 'putFile', token, id: FILE, bytes: new Uint8Array(1) })
  await cache.request({ op: 'open', actor: BOB })
  expect(existsSync(account())).toBe(false)
  // Rejects instead of giving null, because the token is compared with the session before any file
  // is looked for.
  await expect(cache.resolve(token, FILE)).rejects.toThrow('cache_operation_failed')
})

test('a file of an earlier version keeps its messages and gives up the copies beside them', async () => {
  // Ends the worker's hold on the database, so that the direct connection below can change its
  // tables.
  await cache.request({ op: 'close', token })
  const { DatabaseSync } = await import('node:sqlite')
  const earlier = new DatabaseSync(account('cache.db'))
  earlier.exec(`ALTER TABLE messages ADD COLUMN revision TEXT NOT NULL DEFAULT '';
    INSERT INTO messages VALUES ('old', 'room', '2029', NULL, '{"id":"old"}', 'r');
    CREATE TABLE decrypted (id TEXT PRIMARY KEY, data TEXT); INSERT INTO decrypted VALUES ('old', 'secret')`)
  earlier.close()
  token = (await cache.request({ op: 'open', actor: ALICE })) as string
  // Writes through the present statement into the table with the additional column, which must not
  // get in the way.
  await batch(write('putMessage', 'new', 'room', '2030', null, '{"id":"new"}'))
  expect(await records(all('page', 'room', NOW, '9999', '9999', '~', 9))).toEqual([
    { id: 'new' },
    { id: 'old' },
  ])
  await cache.request({ op: 'close', token })
  const now = new DatabaseSync(account('cache.db'))
  expect(now.prepare("SELECT name FROM sqlite_schema WHERE name = 'decrypted'").all()).toEqual([])
  now.close()
})

describe('a database that cannot be opened', () => {
  // Stores the new token as well as returning it, so the helpers work on the reopened session.
  const reopen = async () => (token = (await cache.request({ op: 'open', actor: ALICE })) as string)
  // About 800 KB of JSON, enough to push the file well past the 400,000 bytes that one test
  // spares. It is also the largest batch allowed.
  const longHistory = Array.from({ length: 2000 }, (_, i) =>
    write('putMessage', `m${i}`, 'room', `2029-${i}`, null, JSON.stringify('x'.repeat(400))),
  )

  test('is made anew when it is damaged, and what it still tells of unsent messages comes along', async () => {
    const entries = Array.from({ length: 300 }, (_, i) =>
      write('putOutbox', `o${i}`, 'room', `{"n":${i}}`, i),
    )
    await batch(...entries)
    await batch(...longHistory)
    await cache.request({ op: 'close', token })
    // Every page that holds history is overwritten; the first ones, with tables and outbox, stay.
    const size = statSync(account('cache.db')).size
    // Opened with `r+`, which changes bytes in place; `w` would empty the file first.
    const file = await import('node:fs/promises').then((fs) => fs.open(account('cache.db'), 'r+'))
    await file.write(Buffer.alloc(size - 400_000, 7), 0, undefined, 400_000)
    await file.close()

    await reopen()
    // Opening reads the outbox and the media list but no messages, so this damage shows only here.
    // The request fails, the database is mended on the way, and the next requests work on the new
    // one.
    await expect(all('page', 'room', NOW, '9999', '9999', '~', 300)).rejects.toThrow()
    expect(await records(all('outbox'))).toEqual(entries.map((_, n) => ({ n })))
    expect(await all('conversations')).toEqual([])
  })

  test.each([
    [0.9, 'without'],
    [0.1, 'without'],
    [0.1, 'with'],
    [0, 'with'],
  ])(
    'keeps every unsent message with its file when %d of it are left, %s the second copy',
    async (left, copy) => {
      const photo = (n: number) => ({
        items: [{ message: { id: `m${n}`, attachment: { mimeType: 'image/png', size: 1 } } }],
      })
      // Builds the file's id from the message id and the MIME type. An outbox entry alone is thus
      // enough to tell which file belongs to it once the list of files is lost.
      const fileOf = (n: number) => createHash('sha256').update(`m${n}:image/png`).digest('hex')
      const unsent = Array.from({ length: 20 }, (_, n) => n)
      for (const n of unsent) {
        await cache.request({ op: 'putFile', token, id: fileOf(n), bytes: new Uint8Array(1) })
        await batch(write('putOutbox', `o${n}`, 'room', JSON.stringify(photo(n)), n))
      }
      await batch(...longHistory)
      // The list of files is written last and gets lost.
      await batch(...unsent.map((n) => write('putMedia', fileOf(n), 'room', 'image/png', 1, 1, 1, null)))
      await cache.request({ op: 'close', token })
      // A share of 0 leaves an empty file, so in that case the messages can come only from the
      // second copy.
      truncateSync(account('cache.db'), Math.floor(statSync(account('cache.db')).size * left))
      if (copy === 'without') rmSync(account('cache.db.unsent'))

      await reopen()
      expect(await records(all('outbox'))).toEqual(unsent.map(photo))
      expect(readdirSync(account('media')).toSorted()).toEqual(unsent.map(fileOf).toSorted())
      // `resolve` needs a row with the right size, so this shows that the list of files was built
      // again, not just that the files stayed.
      expect(await cache.resolve(token, fileOf(7))).toMatchObject({ size: 1 })
    },
  )

  test('is known by records that SQLite takes for whole', async () => {
    const { DatabaseSync } = await import('node:sqlite')
    await batch(write('putOutbox', 'o', 'room', '{"n":1}', 1), write('putConversation', 'c', '{}'))
    await cache.request({ op: 'close', token })
    const spoiler = new DatabaseSync(account('cache.db'))
    // The database stays sound for SQLite while its content is not: `null` is JSON but no message,
    // and a brace followed by a zero character is no JSON at all.
    spoiler.exec("UPDATE outbox SET data = 'null'; UPDATE conversations SET data = '{' || char(0)")
    spoiler.close()
    await reopen()
    expect(await records(all('outbox'))).toEqual([{ n: 1 }])
    // The outbox was right at the first read, but broken conversations cost one failed request.
    // After that the table is empty, and the outbox has come through this mending too.
    await expect(all('conversations')).rejects.toThrow()
    expect(await all('conversations')).toEqual([])
    expect(await records(all('outbox'))).toEqual([{ n: 1 }])
  })

  test('stays as it is when another program holds it', async () => {
    await batch(write('putOutbox', 'o', 'room', '{}', 1))
    await cache.request({ op: 'close', token })
    const { DatabaseSync } = await import('node:sqlite')
    const other = new DatabaseSync(account('cache.db'))
    // Takes the write lock, which opening needs for its own transaction. The wait ends after two
    // seconds with an error that isn't damage, so the database must not be replaced; the entry
    // found at the end proves it.
    other.exec('BEGIN IMMEDIATE')
    await expect(reopen()).rejects.toThrow('cache_operation_failed')
    other.close()
    await reopen()
    expect(await all('outbox')).toHaveLength(1)
  })
})
