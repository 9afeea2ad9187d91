import { readdir, readFile } from 'node:fs/promises'

const folder = new URL('../../../supabase/migrations/', import.meta.url)

export const readMigrations = async () =>
  Promise.all(
    ordered(await readdir(folder)).map(async (migration) => ({
      ...migration,
      sql: await readFile(new URL(migration.file, folder), 'utf8'),
    })),
  )

/** By number. Of two with the same one, only the first would ever run: nothing starts until one is renamed. */
export function ordered(files: string[]) {
  const byVersion = new Map<string, { file: string; version: string; name: string }>()
  for (const file of files.filter((file) => file.endsWith('.sql')).toSorted()) {
    const [, version, name] = /^(\d+)_(.+)\.sql$/.exec(file) ?? []
    if (!version) throw new Error(`The migration ${file} needs a number: 20261231125000_${file}`)
    const twin = byVersion.get(version)
    if (twin) throw new Error(`The migrations ${twin.file} and ${file} have the same number: rename one.`)
    byVersion.set(version, { file, version, name })
  }
  return [...byVersion.values()]
}
