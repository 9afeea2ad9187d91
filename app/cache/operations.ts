/*
 * Carries out the cache's requests for one open account at a time. `open` chooses the account and
 * gives out a new token; the other requests must bring that token and then go to the session's
 * database or its media files. A file and its row in the media table are written by separate
 * requests, so either may exist without the other, and `files` and `resolve` compare their sizes
 * before they give anything out.
 */
import { randomBytes } from 'node:crypto'
import { mkdirSync, readdirSync, rmSync, statfsSync } from 'node:fs'
import { join } from 'node:path'
import type { CacheRequest, UnsentRow } from '../../src/lib/bridge.ts'
import { openDatabase } from './database.ts'
import type { CacheDatabase } from './database.ts'
import { createMediaFiles, isHash } from './mediaFiles.ts'
import type { MediaFiles } from './mediaFiles.ts'
import { replaceDatabase } from './mending.ts'
import { overtakeSpare } from './spare.ts'
import { filesOfUnsent, isUnsentRow, putUnsent } from './unsent.ts'

/** A cached file as the privileged process may read it. */
export type ResolvedMedia = { filePath: string; mime: string; size: number }

/** What the worker is asked for: the page's requests, and `resolve`, which only the shell itself may ask. */
export type WorkerRequest = CacheRequest | { op: 'resolve'; token: string; id: string }

type Session = { token: string; directory: string; db: CacheDatabase; files: MediaFiles }

/** A crash or a failing disk may leave less of a file than was written. */
const hasSize = (size: number, expected = size) => size > 0 && size === expected

/** Windows keeps a folder for as long as a player still reads from it, which ends soon after the account does. */
const removeAccount = (directory: string) =>
  rmSync(directory, { recursive: true, force: true, maxRetries: 8, retryDelay: 50 })

/**
 * The session lives in this closure, so each call of this function has its own.
 */
export function createCacheOperations({ root }: { root: string }) {
  let session: Session | undefined

  function open(actor: string, unsent?: UnsentRow[]) {
    if (!isHash(actor)) throw new Error('cache_actor_invalid')
    if (unsent && !unsent.every(isUnsentRow)) throw new Error('cache_request_invalid')
    // Bad arguments are refused above, while the old session still stands. From here on it is
    // gone, so if a later step fails, its token gets `cache_session_changed` and doesn't reach a
    // closed database.
    session?.db.close()
    session = undefined
    mkdirSync(root, { recursive: true, mode: 0o700 })
    removeOtherAccounts(actor)
    const directory = join(root, actor)
    const files = createMediaFiles(join(directory, 'media'))
    const file = join(directory, 'cache.db')
    if (unsent) {
      files.sweep(new Set(filesOfUnsent(unsent).map(({ id }) => id))) // first, for the disk may be full
      // The rows given replace the stored database even when that one is whole. This must happen
      // before `openDatabase`, since the new file is renamed over the old.
      replaceDatabase(file, (fresh) => {
        putUnsent(fresh, unsent)
        overtakeSpare(fresh, file)
      })
    }
    const db = openDatabase(file)
    try {
      // Waits for the open database, which may have been mended just now, because its rows decide
      // which files stay.
      files.sweep(new Set(db.all('allMedia', []).map((row) => row.id)))
    } catch (error) {
      db.close()
      throw error
    }
    // Set last, so that a session exists only once its database is open and its files are swept.
    session = { token: randomBytes(32).toString('hex'), directory, db, files }
    return session.token
  }

  function removeOtherAccounts(actor: string) {
    for (const entry of readdirSync(root, { withFileTypes: true })) {
      // Touches only folders named like an account; anything else under the root stays.
      if (entry.isDirectory() && isHash(entry.name) && entry.name !== actor)
        removeAccount(join(root, entry.name))
    }
  }

  function current(token: string) {
    if (!session || session.token !== token) throw new Error('cache_session_changed')
    return session
  }

  function resolve({ db, files }: Session, id: string): ResolvedMedia | null {
    const filePath = files.path(id)
    const [row] = db.all('media', [id])
    const size = files.size(id)
    // ISO times in UTC sort as text. An expiry equal to the present has passed, and null means
    // that the file doesn't expire.
    const expired = typeof row?.expires === 'string' && row.expires <= new Date().toISOString()
    // With 6 in the row, a file cut to 4 bytes gives null. An empty file does too, even if the row
    // says 0.
    if (!row || expired || !hasSize(size, Number(row.size))) return null
    try {
      db.batch([{ statement: 'touchMedia', params: [Date.now(), id] }])
    } catch {
      // On a full disk a file can still be read; only the order of eviction hangs on this.
    }
    return { filePath, mime: String(row.mime), size }
  }

  function close({ db, directory }: Session, remove: boolean) {
    // Forgotten first, so the token is dead even if closing or removing throws.
    session = undefined
    db.close()
    if (remove) removeAccount(directory)
  }

  return {
    /** Runs one request; every failure is thrown. */
    run(request: WorkerRequest): unknown {
      // Handled before the token check, for `open` is the request that creates the token.
      if (request.op === 'open') return open(request.actor, request.unsent)
      const session = current(request.token)
      const { db, files, token } = session
      const url = (id: string) => `ruvo-media://cache/${token}/${id}`
      switch (request.op) {
        case 'all':
          return db.all(request.statement, request.params)
        case 'batch':
          return db.batch(request.writes)
        case 'file':
          // Asks for no row, only for a file that isn't empty, so it also finds one whose row is
          // still to be written.
          return hasSize(files.size(request.id)) ? url(request.id) : null
        case 'files':
          // Ids without a matching file are left out, so the answer can be shorter than the list
          // and positions don't correspond.
          return request.ids.flatMap((id) => {
            const [row] = db.all('media', [id])
            return row && hasSize(files.size(id), Number(row.size)) ? [{ ...row, uri: url(id) }] : []
          })
        case 'putFile':
          files.put(request.id, request.bytes)
          return url(request.id)
        case 'beginFile':
          return files.begin(request.id)
        case 'appendFile':
          return files.append(request.id, request.offset, request.bytes)
        case 'finishFile':
          files.finish(request.id, request.size)
          return url(request.id)
        case 'abortFile':
          return files.abort(request.id)
        case 'removeFile':
          return files.remove(request.id)
        case 'freeSpace': {
          const { bavail, bsize } = statfsSync(session.directory)
          // Free blocks times block size gives bytes: 1000 blocks of 4096 make 4,096,000.
          return bavail * bsize
        }
        case 'resolve':
          return resolve(session, request.id)
        case 'close':
          // Only a literal `true` removes the account's folder; any other value just closes the
          // session.
          return close(session, request.remove === true)
        default:
          throw new Error('cache_request_invalid')
      }
    },
  }
}
