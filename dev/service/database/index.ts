import { openEmbedded } from './embedded.ts'
import { openServer } from './server.ts'
import { prepare } from './prepare.ts'
import type { Database } from './types.ts'

export type * from './types.ts'

/** Opens, locks, bootstraps and migrates. `directory`: embedded Postgres in a folder; `url`: a real server; neither: in memory. */
export async function openDatabase({
  directory,
  url,
}: {
  directory?: string
  url?: string
}): Promise<Database> {
  const database = url ? await openServer(url) : await openEmbedded(directory)
  try {
    await prepare(database)
    return database
  } catch (error) {
    await database.close()
    throw error
  }
}
