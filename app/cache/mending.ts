// A database that can't go on is replaced by a fresh one with what exists nowhere else. The replacement becomes
// valid in one rename, so a kill at any moment leaves either the old file or a finished new one.
import { existsSync, renameSync, rmSync } from 'node:fs'
import { DatabaseSync } from 'node:sqlite'
import type { StatementSync } from 'node:sqlite'
import { migrations, writes } from '../../src/lib/local-cache-sql.ts'
import { isRefused, readDamaged } from './rescue.ts'
import type { Row } from './rescue.ts'
import { isUnsentRow, putUnsent } from './unsent.ts'

export const LOGS = ['-wal', '-shm']

/** Unsent messages come along, the marks of removed ones, and the list of files, so that none is fetched again. */
export function mendDatabase(file: string) {
  const [outbox, tombstones, media] = readDamaged(file, [
    'SELECT rowid, id, room, data, updated FROM outbox',
    'SELECT rowid, id FROM tombstones',
    'SELECT rowid, id, room, mime, size, accessed, pinned, expires FROM media',
  ])
  replaceDatabase(file, (fresh) => {
    putValid(fresh.prepare(writes.putTombstone), tombstones)
    putValid(fresh.prepare(writes.putMedia), media)
    putUnsent(fresh, outbox.filter(isUnsentRow))
  })
}

/** A damaged table may give rows that are none. */
function putValid(insert: StatementSync, rows: readonly Row[]) {
  for (const row of rows) {
    try {
      insert.run(...Object.values(row))
    } catch (error) {
      if (!isRefused(error)) throw error
    }
  }
}

export function replaceDatabase(file: string, fill: (fresh: DatabaseSync) => void) {
  const draft = `${file}.draft`
  for (const suffix of ['', '-journal']) rmSync(draft + suffix, { force: true })
  const fresh = new DatabaseSync(draft)
  try {
    fresh.exec('BEGIN')
    for (const text of migrations) fresh.exec(text)
    fill(fresh)
    fresh.exec('COMMIT')
  } finally {
    fresh.close()
  }
  renameSync(draft, mended(file))
  finishMending(file)
}

/** Puts a finished replacement into place, also when an earlier run was killed just before. */
export function finishMending(file: string) {
  if (!existsSync(mended(file))) return
  // The logs go first: SQLite would replay an old log into the new file.
  for (const log of LOGS) rmSync(file + log, { force: true })
  renameSync(mended(file), file)
}

const mended = (file: string) => `${file}.mended`
