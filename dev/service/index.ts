import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { openDatabase } from './database/index.ts'
import type { Database } from './database/types.ts'
import { readKeys } from './keys.ts'
import { startServer } from './server/index.ts'

export type Service = {
  url: string
  publicKey: string
  /** Past all rights: for tests that make time pass. */
  query: Database['query']
  /** As if somebody had sent it from their phone. */
  receiveText(from: string, text: string): Promise<void>
  close(): Promise<void>
}

/** `directory` holds data, keys and files; without it everything lives in memory and a temporary folder. Port 0 lets the system choose. */
export async function startService({
  directory,
  databaseUrl,
  port = 0,
  host = '127.0.0.1',
  say = () => {},
}: {
  directory?: string
  databaseUrl?: string
  port?: number
  host?: string
  /** Tells whoever runs the service what a page has asked of them. */
  say?: (line: string) => void
} = {}): Promise<Service> {
  const home = directory ?? (await mkdtemp(join(tmpdir(), 'talvek-service-')))
  const forget = () => (directory ? undefined : rm(home, { recursive: true, force: true }))
  const database = await openDatabase(
    databaseUrl ? { url: databaseUrl } : directory ? { directory: join(directory, 'database') } : {},
  )
  try {
    const keys = await readKeys(home)
    const server = await startServer({ database, keys, directory: join(home, 'media'), host, port, say })
    return {
      url: server.url,
      publicKey: keys.publicKey,
      query: database.query,
      receiveText: server.receiveText,
      async close() {
        await server.close()
        await database.close()
        await forget()
      },
    }
  } catch (error) {
    await database.close()
    await forget()
    throw error
  }
}
