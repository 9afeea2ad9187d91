import { readFile } from 'node:fs/promises'
import { readMigrations } from './migrations.ts'
import type { Database } from './types.ts'

const WITHOUT_RUSSIAN =
  "This database can't fold Russian letters, so people would not be found by their names. Make one that can: " +
  `create database talvek template template0 encoding 'UTF8' locale 'C.UTF-8'`

/** What a hosted project has, the migrations that are new, and the feed of changes: all of it or nothing. */
export async function prepare({ query, transaction }: Database) {
  const [folded] = await query<{ folds: boolean }>("select lower('П') = 'п' as folds")
  if (!folded?.folds) throw new Error(WITHOUT_RUSSIAN)

  await transaction(async (query) => {
    await query('select pg_advisory_xact_lock(7401)') // two services that start together take turns
    await query(await sqlFile(new URL('./platform.sql', import.meta.url)))
    await migrate(query)
    await query(await sqlFile(new URL('./feed.sql', import.meta.url)))
  })
}

/** Keeps its list where the tools of hosted projects keep theirs, so that either can go on from the other. */
export async function migrate(query: Database['query']) {
  await query(`create schema if not exists supabase_migrations;
    create table if not exists supabase_migrations.schema_migrations (version text primary key, statements text[], name text)`)
  const done = await query<{ version: string }>('select version from supabase_migrations.schema_migrations')
  const versions = new Set(done.map(({ version }) => version))
  for (const { version, name, sql } of await readMigrations()) {
    if (versions.has(version)) continue
    await query(sql)
    await query('insert into supabase_migrations.schema_migrations values ($1, $2, $3)', [
      version,
      [sql],
      name,
    ])
  }
}

const sqlFile = (url: URL) => readFile(url, 'utf8')
