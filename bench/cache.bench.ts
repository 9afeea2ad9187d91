/*
 * Measures whether opening a chat from the local cache stays quick as the cache grows. Two caches,
 * one of a million messages and one of a thousand, are filled by writing the database file
 * directly, then opened through the same worker and sessions. Rounds walk through the rooms and
 * alternate between both caches; the larger one may be looking for expired messages meanwhile. The
 * medians are compared by two benches with different limits.
 */
import { createHash } from 'node:crypto'
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'

import { startCache } from '../app/cache/index.ts'
import { migrations, writes } from '../src/lib/local-cache-sql.ts'
import { createCacheSessions } from '../src/messaging/cache/index.ts'
import { median, type Bench } from './bench.ts'

const ROOMS = 10
/**
 * With ten rooms, each room is opened 30 times in either cache.
 */
const ROUNDS = 300

/** A computer whose cache holds so many messages, spread over ten chats; every tenth will expire some day. */
async function openComputer(messages: number) {
  const directory = mkdtempSync(join(tmpdir(), 'talvek-bench-'))
  // This path must be the one the cache opens for the actor `anna` below. Otherwise the pages
  // would come back empty and the run would stop.
  const account = join(directory, 'local-cache-v1', createHash('sha256').update('anna').digest('hex'))
  mkdirSync(account, { recursive: true })
  const db = new DatabaseSync(join(account, 'cache.db'))
  // Without a journal nothing can be rolled back. That is acceptable for a file made for one run,
  // and it speeds up the filling.
  db.exec('PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF')
  for (const text of migrations) db.exec(text)
  const put = db.prepare(writes.putMessage)
  // One transaction for all rows; a commit for each of a million would take far longer.
  db.exec('BEGIN')
  for (let index = 0; index < messages; index += 1) {
    const id = crypto.randomUUID()
    // Message 23 goes to `room-3`. A million messages make 100,000 a room, a thousand make 100.
    const conversationId = `room-${index % ROOMS}`
    const createdAt = new Date(Date.UTC(2020) + index * 1000).toISOString()
    const expires = index % 10 ? null : '2100-01-01T00:00:00.000Z'
    const message = { id, conversationId, senderId: 'boris', kind: 'text', createdAt, status: 'sent' }
    // An `undefined` expiry is left out of the JSON altogether, while the column gets null.
    const data = JSON.stringify({
      ...message,
      plaintext: 'What people write '.repeat(8),
      expiresAt: expires ?? undefined,
    })
    put.run(id, conversationId, createdAt, expires, data)
  }
  db.exec('COMMIT')
  // The file is complete and closed before the worker opens it.
  db.close()

  const worker = startCache({ directory })
  const sessions = createCacheSessions({ cache: worker.request, now: Date.now })
  const cache = await sessions.selectLocalCacheActor('anna')
  if (!cache) throw new Error('The cache did not open')
  return {
    cache,
    // The worker stops first, since it works in the directory that is removed.
    async close() {
      await worker.stop()
      rmSync(directory, { recursive: true })
    },
  }
}

async function openings(duringExpiry: boolean) {
  const large = await openComputer(1_000_000)
  const small = await openComputer(1_000)
  const times = { large: [] as number[], small: [] as number[] }
  for (let round = 0; round < ROUNDS; round += 1) {
    for (const [name, { cache }] of Object.entries({ large, small }) as ['large' | 'small', typeof large][]) {
      // Started but not awaited, so that the page is asked for while the search is under way. The
      // small cache stays in peace as the reference.
      const expiry = duringExpiry && name === 'large' ? cache.expire() : undefined
      const start = performance.now()
      const page = await cache.page(`room-${round % ROOMS}`)
      times[name].push(performance.now() - start)
      // An empty page would be quick and make the figure look good.
      if (!page.length) throw new Error('The chat came back empty')
      // Awaited before the next opening, so that no search reaches into the small cache's time.
      await expiry
    }
  }
  await Promise.all([large.close(), small.close()])
  return { measured: median(times.large), reference: median(times.small), unit: 'ms' }
}

export default [
  {
    name: 'opening a chat from the cache',
    limit: 'with a million messages stored, at most 1.2 × as long as with a thousand',
    run: async () => ({ ...(await openings(false)), atMost: 1.2 }),
  },
  {
    name: 'opening a chat while expired messages are looked for',
    limit: 'with a million messages stored, at most 1.5 × as long as with a thousand in peace',
    run: async () => ({ ...(await openings(true)), atMost: 1.5 }),
  },
] satisfies Bench[]
