// Reads what a damaged database still tells.
import { DatabaseSync } from 'node:sqlite'
import type { SQLOutputValue, StatementSync } from 'node:sqlite'

const SQLITE_CORRUPT = 11
const SQLITE_CONSTRAINT = 19
const SQLITE_NOTADB = 26
/** After so many rows that can't be read there are none. */
const MAX_GAP = 10_000

export type Row = Record<string, SQLOutputValue>

/** What SQLite itself calls damaged. A full disk or a lock is not: unsent messages are in that file. */
export const isDamage = (error: unknown) => [SQLITE_CORRUPT, SQLITE_NOTADB].includes(codeOf(error))
/** A record that its table doesn't take. */
export const isRefused = (error: unknown) => codeOf(error) === SQLITE_CONSTRAINT

const codeOf = (error: unknown) =>
  error instanceof Error && 'errcode' in error ? Number(error.errcode) & 0xff : 0

/** Where a file ends too early, SQLite may read nothing or zeros and call it a record. */
export function checkRecords(rows: readonly Row[]) {
  for (const { data } of rows) {
    if (data === null || (typeof data === 'string' && data.endsWith('\0')))
      throw Object.assign(new Error('cache_record_damaged'), { errcode: SQLITE_CORRUPT })
  }
  return rows
}

/** Runs queries of the form `SELECT rowid, … FROM table`. */
export function readDamaged(file: string, queries: readonly string[]): Row[][] {
  const db = new DatabaseSync(file, { defensive: false })
  try {
    return queries.map((query) => {
      try {
        // Without this a file that was cut short isn't opened at all; it needs the defences off.
        db.exec('PRAGMA writable_schema = ON')
        return readAround(db.prepare(`${query} NOT INDEXED WHERE rowid > ? ORDER BY rowid`))
      } catch (error) {
        // With a damaged schema the tables are simply missing.
        if (!isDamage(error) && !isUnknownTable(error)) throw error
        return []
      }
    })
  } finally {
    db.close()
  }
}

/** A row that can't be read hides none of those after it. */
function readAround(next: StatementSync): Row[] {
  const rows: Row[] = []
  for (let after = 0, gap = 0; gap < MAX_GAP; gap += 1, after += 1) {
    try {
      for (const { rowid, ...row } of next.iterate(after)) {
        rows.push(row)
        after = Number(rowid)
        gap = 0
      }
      break
    } catch (error) {
      if (!isDamage(error)) throw error
    }
  }
  return rows
}

const isUnknownTable = (error: unknown) => error instanceof Error && error.message.startsWith('no such ')
