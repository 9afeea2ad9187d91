/*
 * Measures the shell's local cache and its media handler against bare SQLite, plain file reads or
 * the same work on less data. Where time counts, compare runs both sides by turns and returns one
 * figure for each, to which the bench adds the highest ratio allowed. The memory bench has a fixed
 * allowance instead and watches buffer memory during a single stream. Each bench works in a
 * temporary folder that inFolder deletes even when the work throws, so whatever is to be read must
 * first be put there.
 */
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { open } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { startCache } from '../app/cache/index.ts'
import { createMediaHandler } from '../app/media/scheme.ts'
import { migrations, writes as statements } from '../src/lib/local-cache-sql.ts'
import type { CacheWrite } from '../src/lib/bridge.ts'
import type { Bench } from './bench.ts'

const MIB = 2 ** 20
const ACCOUNT = 'a'.repeat(64)
/**
 * One second per index, counted from the start of 2020. The ISO strings all have the same length,
 * so they sort as text in the order of time.
 */
const timeOf = (index: number) => new Date(Date.UTC(2020) + index * 1000).toISOString()

/**
 * Measures both by turns, so that whatever else the machine does slows both alike, and takes the lower
 * quartile: other programs only ever add time.
 */
async function compare(
  rounds: number,
  measured: () => unknown,
  reference: () => unknown,
  prepare = () => {},
) {
  const times: [number[], number[]] = [[], []]
  for (let round = 0; round < rounds; round++) {
    // Runs before the clock starts, so its cost is in neither figure. It isn't awaited and
    // therefore has to be synchronous.
    prepare()
    for (const [index, work] of [measured, reference].entries()) {
      const start = performance.now()
      await work()
      times[index].push(performance.now() - start)
    }
  }
  // Sorted as numbers, since the default order is that of text. Of 31 rounds, 31 >> 2 = 7 picks
  // the eighth fastest; of 401 it is the one at index 100.
  const quartile = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 2]
  return { measured: quartile(times[0]), reference: quartile(times[1]), unit: 'ms' }
}

async function inFolder<T>(work: (folder: string) => Promise<T>) {
  const folder = mkdtempSync(join(tmpdir(), 'talvek-bench-'))
  try {
    return await work(folder)
  } finally {
    rmSync(folder, { recursive: true })
  }
}

const cacheWrites: Bench = {
  name: 'cache writes',
  limit: '2000 writes of 400 bytes, from request to reply, take at most 1.5 × bare SQLite in one transaction',
  run: () =>
    inFolder(async (folder) => {
      const cache = startCache({ directory: folder })
      const token = String(await cache.request({ op: 'open', actor: ACCOUNT }))
      const bare = new DatabaseSync(join(folder, 'bare.db'))
      // In WAL mode with synchronous NORMAL, SQLite doesn't sync to disk at each commit, so the
      // reference is a fast one.
      bare.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL')
      for (const text of migrations) bare.exec(text)
      const put = bare.prepare(statements.putMessage)

      let count = 0
      let writes: CacheWrite[] = []
      // Each round prepares 2000 new rows, and both sides write those same rows, each into its own
      // database. The ids are random and count runs on, so no round repeats a row of an earlier
      // one.
      const result = await compare(
        31,
        () => cache.request({ op: 'batch', token, writes }),
        () => {
          bare.exec('BEGIN IMMEDIATE')
          for (const { params } of writes) put.run(...params)
          bare.exec('COMMIT')
        },
        () => {
          writes = Array.from({ length: 2000 }, () => ({
            statement: 'putMessage',
            params: [crypto.randomUUID(), 'room', timeOf(count++), null, 'x'.repeat(400)],
          }))
        },
      )
      // Both databases are closed before inFolder deletes the folder; Windows refuses to remove
      // files that are still open.
      bare.close()
      await cache.stop()
      return { ...result, atMost: 1.5 }
    }),
}

/** Pages are read from the newest end, the middle and the oldest end; the slowest of them counts. */
const historyPages: Bench = {
  name: 'history pages',
  limit: '120 messages of a room with a million take at most 1.2 × those of a room with a thousand',
  run: () =>
    inFolder(async (folder) => {
      const rooms = { large: 1_000_000, small: 1_000 }
      // Has to finish before the cache starts, as it writes the database file directly and with
      // journalling off.
      fillRooms(folder, rooms)
      const cache = startCache({ directory: folder })
      const token = String(await cache.request({ op: 'open', actor: ACCOUNT }))
      const page = (room: keyof typeof rooms, part: number) => {
        // Part 1 gives the newest end, index 1,000,000 in the large room; 0.5 gives 500,060 there
        // and 560 in the small one. Part 0 gives index 120 rather than 0, so that 120 older
        // messages are left to fill a page.
        const before = timeOf(Math.round(120 + (rooms[room] - 120) * part))
        const params = [room, timeOf(0), before, before, '', 120]
        return cache.request({ op: 'all', token, statement: 'page', params })
      }
      const results: Awaited<ReturnType<typeof compare>>[] = []
      for (const part of [1, 0.5, 0])
        results.push(
          await compare(
            401,
            () => page('large', part),
            () => page('small', part),
          ),
        )
      await cache.stop()
      // The slowest is the part with the highest ratio of large to small, not the one with the
      // most milliseconds.
      const [slowest] = results.toSorted((a, b) => b.measured / b.reference - a.measured / a.reference)
      return { ...slowest, atMost: 1.2 }
    }),
}

function fillRooms(directory: string, rooms: Record<string, number>) {
  // This path must be where the cache looks for ACCOUNT's database, or the bench would read pages
  // from an empty one.
  const account = join(directory, 'local-cache-v1', ACCOUNT)
  mkdirSync(account, { recursive: true })
  const db = new DatabaseSync(join(account, 'cache.db'))
  // Without a journal or syncing, a million rows go in quickly. A crash could ruin the file, which
  // matters little in a folder made for one run.
  db.exec('PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF; PRAGMA cache_size = -500000')
  for (const text of migrations) db.exec(text)
  const put = db.prepare(statements.putMessage)
  db.exec('BEGIN')
  for (const [room, size] of Object.entries(rooms))
    for (let index = 0; index < size; index++)
      put.run(crypto.randomUUID(), room, timeOf(index), null, 'x'.repeat(400))
  db.exec('COMMIT')
  db.close()
}

const FILE = 200 * MIB

/** Streams a large file through the scheme's handler; `read` is told of every piece. */
async function streamed(folder: string, read: (piece: Uint8Array) => void) {
  const filePath = join(folder, 'film')
  const handle = createMediaHandler({
    resolve: async () => ({ filePath, mime: 'video/mp4', size: FILE }),
    isTrustedOrigin: () => false,
  })
  const { body } = await handle(new Request(`ruvo-media://cache/${ACCOUNT}/${ACCOUNT}`))
  for await (const piece of body!) read(piece)
}

async function makeFilm(folder: string) {
  const file = await open(join(folder, 'film'), 'w')
  // Writes 200 pieces of 1 MiB, each filled with its own number from 0 to 199, which still fits in
  // a byte.
  for (let written = 0; written < FILE; written += MIB) await file.write(Buffer.alloc(MIB, written / MIB))
  await file.close()
}

const mediaStream: Bench = {
  name: 'media stream',
  limit: 'a film of 200 MB leaves the media scheme in at most 1.5 × the time of reading it in pieces of 1 MB',
  run: () =>
    inFolder(async (folder) => {
      await makeFilm(folder)
      const result = await compare(
        25,
        () => streamed(folder, () => {}),
        async () => {
          const file = await open(join(folder, 'film'))
          // Each piece in memory of its own, as somebody who is handed it may keep it.
          for (let position = 0; position < FILE; position += MIB)
            await file.read(Buffer.allocUnsafeSlow(MIB), 0, MIB, position)
          await file.close()
        },
      )
      return { ...result, atMost: 1.5 }
    }),
}

const mediaMemory: Bench = {
  name: 'media memory',
  limit: 'streaming 200 MB takes at most 100 MB more memory than streaming the first 20 MB of it',
  run: () =>
    inFolder(async (folder) => {
      await makeFilm(folder)
      let passed = 0
      let early = 0
      let peak = 0
      await streamed(folder, ({ byteLength }) => {
        passed += byteLength
        peak = Math.max(peak, process.memoryUsage().arrayBuffers)
        // The peak never falls, and early stops following it once more than 20 MiB have passed.
        // With early at 30 MiB and a final peak of 90, the result is 60 against the 100 allowed, a
        // ratio of 0.6.
        if (passed <= 20 * MIB) early = peak
      })
      return { measured: (peak - early) / MIB, reference: 100, unit: 'MB more', atMost: 1 }
    }),
}

export default [cacheWrites, historyPages, mediaStream, mediaMemory]
