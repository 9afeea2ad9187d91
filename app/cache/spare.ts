// The outbox is kept twice, since it exists nowhere else: what spoils one file seldom spoils the other.
import { rmSync } from 'node:fs'
import { DatabaseSync } from 'node:sqlite'
import { isDeepStrictEqual } from 'node:util'
import { LOGS } from './mending.ts'
import { isDamage } from './rescue.ts'
import { isUnsentRow, putUnsent } from './unsent.ts'

/** Each side counts its changes, so that the one that fell behind is known. */
const SPARE_TABLES = `
  PRAGMA journal_mode = WAL;
  CREATE TABLE IF NOT EXISTS spare_age (age INTEGER NOT NULL);
  CREATE TABLE IF NOT EXISTS spare_outbox (
    id TEXT PRIMARY KEY, room TEXT NOT NULL, data TEXT NOT NULL, updated INTEGER NOT NULL
  )`

const ADD = 'INSERT INTO spare_outbox VALUES (new.id, new.room, new.data, new.updated);'
const DROP = 'DELETE FROM spare_outbox WHERE id = old.id;'
const AGE = 'UPDATE outbox_age SET age = age + 1; UPDATE spare_age SET age = age + 1;'
const FOLLOW = `
  CREATE TEMP TRIGGER spare_insert AFTER INSERT ON main.outbox BEGIN ${ADD} ${AGE} END;
  CREATE TEMP TRIGGER spare_update AFTER UPDATE ON main.outbox BEGIN ${DROP} ${ADD} ${AGE} END;
  CREATE TEMP TRIGGER spare_delete AFTER DELETE ON main.outbox BEGIN ${DROP} ${AGE} END`

const pathOf = (file: string) => `${file}.unsent`

/** Alone; one that can't be read is made anew. */
function openSpare(file: string): DatabaseSync {
  const spare = new DatabaseSync(pathOf(file), { timeout: 2_000 })
  try {
    spare.exec(SPARE_TABLES)
    spare.prepare('SELECT * FROM spare_outbox').all()
    return spare
  } catch (error) {
    spare.close()
    if (!isDamage(error)) throw error
    for (const suffix of ['', ...LOGS]) rmSync(pathOf(file) + suffix, { force: true })
    return openSpare(file)
  }
}

export function attachSpare(db: DatabaseSync, file: string) {
  openSpare(file).close()
  db.prepare('ATTACH ? AS spare').run(pathOf(file))
  db.exec('PRAGMA spare.synchronous = NORMAL')
}

const ageOf = (db: DatabaseSync, table: string) =>
  Number(db.prepare(`SELECT max(age) AS age FROM ${table}`).get()?.age ?? -1)

/** Makes a fresh database count for more than the copy beside it. */
export function overtakeSpare(fresh: DatabaseSync, file: string) {
  const spare = openSpare(file)
  fresh.prepare('INSERT INTO outbox_age VALUES (?)').run(ageOf(spare, 'spare_age') + 1)
  spare.close()
}

/** Makes both sides say what the newer one knows; from here on they change together. Runs in a transaction. */
export function followOutbox(db: DatabaseSync) {
  const ages = [ageOf(db, 'outbox_age'), ageOf(db, 'spare_age')]
  const [own, spare] = ['outbox', 'spare_outbox'].map((table) =>
    db.prepare(`SELECT id, room, data, updated FROM ${table} ORDER BY id`).all(),
  )
  // At the same age they differ only where one is damaged without SQLite's noticing.
  const known = [...(ages[0] >= ages[1] ? own : []), ...(ages[1] >= ages[0] ? spare : [])].filter(isUnsentRow)
  const unsent = [...new Map(known.map((row) => [row.id, row])).values()]
  const isTold = (rows: unknown[]) =>
    rows.length === unsent.length &&
    unsent.every((row, at) => isDeepStrictEqual({ ...row }, { ...(rows[at] as object) }))
  if (!isTold(own)) {
    db.exec('DELETE FROM outbox')
    putUnsent(db, unsent)
  }
  if (!isTold(spare))
    db.exec('DELETE FROM spare_outbox; INSERT INTO spare_outbox SELECT id, room, data, updated FROM outbox')
  if (ages[0] !== ages[1] || ages[0] < 0) {
    for (const table of ['outbox_age', 'spare_age'])
      db.exec(`DELETE FROM ${table}; INSERT INTO ${table} VALUES (${Math.max(...ages, 0)})`)
  }
  db.exec(FOLLOW)
}
