// A damaged database is replaced by a fresh one that carries over what exists nowhere else: unsent
// messages, the files they need, and the marks of removed messages. The replacement becomes valid in one
// rename, so a kill at any moment leaves either the old file or a finished new one.
import { existsSync, linkSync, renameSync, rmSync } from 'node:fs'
import { DatabaseSync } from 'node:sqlite'
import type { SQLOutputValue } from 'node:sqlite'
import { migrations } from '../../src/lib/local-cache-sql.ts'

const SQLITE_CORRUPT = 11
const SQLITE_NOTADB = 26
const LOGS = ['-wal', '-shm']

/** What SQLite itself calls damaged. A full disk or a lock is not: unsent messages are in that file. */
export function isDamage(error: unknown) {
  const code = error instanceof Error && 'errcode' in error ? Number(error.errcode) & 0xff : 0
  return code === SQLITE_CORRUPT || code === SQLITE_NOTADB
}

export function mendDatabase(file: string) {
  const draft = `${file}.draft`
  for (const suffix of ['', '-journal']) rmSync(draft + suffix, { force: true })
  const fresh = new DatabaseSync(draft)
  let complete = false
  try {
    for (const text of migrations) fresh.exec(text)
    complete = carryOver(file, fresh)
  } finally {
    fresh.close()
  }
  if (!complete) setAside(file)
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

const CARRIED = [
  { table: 'outbox', columns: 'id, room, data, updated', only: 'json_valid(data)' },
  { table: 'media', columns: 'id, room, mime, size, accessed, pinned, expires', only: 'pinned = 1' },
  { table: 'tombstones', columns: 'id', only: 'true' },
]

/** Answers whether every unsent message could be read; throws when the fresh file can't take them. */
function carryOver(file: string, fresh: DatabaseSync) {
  let complete = true
  fresh.exec('BEGIN')
  for (const { table, columns, only } of CARRIED) {
    const marks = columns.replaceAll(/\w+/g, '?')
    const insert = fresh.prepare(`INSERT OR IGNORE INTO ${table} (${columns}) VALUES (${marks})`)
    // From both ends, since reading stops at the first damaged page.
    for (const direction of ['ASC', 'DESC']) {
      const text = `SELECT ${columns} FROM ${table} NOT INDEXED WHERE ${only} ORDER BY rowid ${direction}`
      const whole = readDamaged(file, text, (row) => insert.run(...Object.values(row)))
      if (whole) break
      if (table === 'outbox') complete = false
    }
  }
  fresh.exec('COMMIT')
  return complete
}

function readDamaged(file: string, text: string, take: (row: Record<string, SQLOutputValue>) => void) {
  const rows: Record<string, SQLOutputValue>[] = []
  let whole = true
  let damaged: DatabaseSync | undefined
  try {
    damaged = new DatabaseSync(file)
    for (const row of damaged.prepare(text).iterate()) rows.push(row)
  } catch (error) {
    // With a damaged schema the tables are simply missing.
    if (!isDamage(error) && !isUnknownTable(error)) throw error
    whole = false
  } finally {
    damaged?.close()
  }
  rows.forEach(take)
  return whole
}

const isUnknownTable = (error: unknown) => error instanceof Error && error.message.startsWith('no such ')
