import { readFile, readdir } from 'node:fs/promises'
import type { Database } from './index.ts'

const migrations = new URL('../../../supabase/migrations/', import.meta.url)

export async function prepare(database: Database) {
  await database.query(await readFile(new URL('./bootstrap.sql', import.meta.url), 'utf8'))
  for (const name of (await readdir(migrations)).sort()) {
    await database.query(await readFile(new URL(name, migrations), 'utf8'))
  }
}
