import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { PGlite, type PGliteOptions } from '@electric-sql/pglite'

const root = new URL('../../../', import.meta.url)

/** A new cluster. Laying one out takes seconds, so it is done once for each version and copied from then on. */
export async function createCluster(options: PGliteOptions) {
  const { version } = JSON.parse(
    await readFile(new URL('node_modules/@electric-sql/pglite/package.json', root), 'utf8'),
  ) as { version: string }
  const path = new URL(`build/postgres-${version}.tar`, root)
  const blank = await readFile(path).catch(() => undefined)
  if (blank) return PGlite.create({ ...options, loadDataDir: new Blob([blank]) })

  const postgres = await PGlite.create(options)
  const layout = await postgres.dumpDataDir('none')
  // renamed when whole: others may be starting at the same moment
  const draft = new URL(`${path.href}.${process.pid}`)
  await mkdir(new URL('build/', root), { recursive: true })
  await writeFile(draft, new Uint8Array(await layout.arrayBuffer()))
  await rename(draft, path)
  return postgres
}
