// A database that can't go on is replaced by a fresh one with what exists nowhere else. The replacement becomes
// valid in one rename, so a kill at any moment leaves either the old file or a finished new one.
import { existsSync, linkSync, renameSync, rmSync } from 'node:fs'
import { DatabaseSync } from 'node:sqlite'
import type { StatementSync } from 'node:sqlite'
import { migrations, writes } from '../../src/lib/local-cache-sql.ts'
import { isRefused, readDamaged } from './rescue.ts'
import type { Rescued } from './rescue.ts'
import { isUnsentRow, putUnsent } from './unsent.ts'

const LOGS = ['-wal', '-shm']

/** Unsent messages come along, the marks of removed ones, and the list of files, so that none is fetched again. */
export function mendDatabase(file: string) {
  const [outbox, tombstones, media] = readDamaged(file, [
    'SELECT rowid, id, room, data, updated FROM outbox',
    'SELECT rowid, id FROM tombstones',
    'SELECT rowid, id, room, mime, size, accessed, pinned, expires FROM media',
  ])
  replaceDatabase(file, (fresh) => {
    putValid(fresh.prepare(writes.putTombstone), tombstones.rows)
    putValid(fresh.prepare(writes.putMedia), media.rows)
    putUnsent(fresh, outbox.rows.filter(isUnsentRow))
    if (!outbox.complete) setAside(file)
  })
}

/** A damaged table may give rows that are none. */
function putValid(insert: StatementSync, rows: Rescued['rows']) {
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

function setAside(file: string) {
  const name = `${file}.damaged-${Date.now()}`
  for (const suffix of ['', ...LOGS]) if (existsSync(file + suffix)) linkSync(file + suffix, name + suffix)
}
