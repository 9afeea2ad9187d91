import { DatabaseSync } from 'node:sqlite'
import type { StatementSync } from 'node:sqlite'
import type { CacheWrite, SqlValue } from '../../src/lib/bridge.ts'
import { migrations, reads, writes } from '../../src/lib/local-cache-sql.ts'
import { finishMending, mendDatabase } from './mending.ts'
import { checkRecords, isDamage } from './rescue.ts'
import { attachSpare, followOutbox } from './spare.ts'

const MAX_PARAMS = 16
const MAX_WRITES = 2000

export type CacheDatabase = ReturnType<typeof openDatabase>

/** Opens the account's database. Only a damaged one is replaced; on any other failure it stays as it is. */
export function openDatabase(file: string) {
  let statements = new Map<string, StatementSync>()
  let db = openOrMend(file)

  function prepare(texts: Record<string, string>, name: string) {
    let statement = statements.get(name)
    if (statement && Object.hasOwn(texts, name)) return statement
    if (!Object.hasOwn(texts, name)) throw new Error('cache_request_invalid')
    statement = db.prepare(texts[name])
    statements.set(name, statement)
    return statement
  }

  /** Damage that shows while working is mended at once: this operation fails, the next one works. */
  function mendingDamage<T>(work: () => T): T {
    try {
      return work()
    } catch (error) {
      if (isDamage(error)) {
        statements = new Map()
        db.close()
        mendDatabase(file)
        db = openOrMend(file)
      }
      throw error
    }
  }

  return {
    all(name: string, params: SqlValue[]) {
      checkParams(params)
      return mendingDamage(() => checkRecords(prepare(reads, name).all(...params)))
    },

    /** All writes apply, or none. */
    batch(list: CacheWrite[]) {
      if (!Array.isArray(list) || list.length > MAX_WRITES) throw new Error('cache_request_invalid')
      if (list.length === 0) return
      mendingDamage(() =>
        inTransaction(db, () => {
          for (const { statement, params } of list) {
            checkParams(params)
            prepare(writes, statement).run(...params)
          }
        }),
      )
    },

    close() {
      if (db.isOpen) db.close()
    },
  }
}

function openOrMend(file: string) {
  finishMending(file)
  try {
    return openMigrated(file)
  } catch (error) {
    if (!isDamage(error)) throw error
    mendDatabase(file)
    return openMigrated(file)
  }
}

function openMigrated(file: string) {
  const db = new DatabaseSync(file, { timeout: 2_000 })
  try {
    db.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL')
    // Copying the log back costs as much as the writes themselves: do it rarely, from a roomy page cache.
    db.exec('PRAGMA wal_autocheckpoint = 4000; PRAGMA cache_size = -16000')
    attachSpare(db, file)
    inTransaction(db, () => {
      for (const text of migrations) db.exec(text)
      followOutbox(db)
    })
    // What is needed at once shows its damage now, when it can still be mended without a failure.
    for (const text of [reads.outbox, reads.allMedia]) db.prepare(text).all()
    return db
  } catch (error) {
    db.close()
    throw error
  }
}

function inTransaction(db: DatabaseSync, work: () => void) {
  db.exec('BEGIN IMMEDIATE')
  try {
    work()
    db.exec('COMMIT')
  } catch (error) {
    // A full disk has already ended the transaction; the first failure is the one to report.
    if (db.isTransaction) db.exec('ROLLBACK')
    throw error
  }
}

function checkParams(params: unknown): asserts params is SqlValue[] {
  const valid =
    Array.isArray(params) &&
    params.length <= MAX_PARAMS &&
    params.every((value) => value === null || typeof value === 'string' || typeof value === 'number')
  if (!valid) throw new Error('cache_request_invalid')
}
