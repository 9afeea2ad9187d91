import { PGlite, type Transaction } from '@electric-sql/pglite'
import type { Database, Query, Row } from './index.ts'
import { lockDirectory } from './lock.ts'
import { parsers, withDetails } from './values.ts'

/** Postgres inside this process: in a folder, or in memory when none is given. */
export async function openEmbedded(directory?: string): Promise<Database> {
  const unlock = directory ? await lockDirectory(directory) : undefined
  try {
    const postgres = await PGlite.create({
      dataDir: directory ?? 'memory://',
      // a third less memory, and nobody on one machine feels it
      startParams: [...PGlite.defaultStartParams, '-c', 'shared_buffers=16MB'],
      parsers,
    })
    return {
      query: queryOn(postgres),
      transaction: (run) => withDetails(postgres.transaction((transaction) => run(queryOn(transaction)))),
      listen: (channel, heard) => postgres.listen(channel, heard),
      async close() {
        await postgres.close()
        await unlock?.()
      },
    }
  } catch (error) {
    await unlock?.()
    throw error
  }
}

function queryOn(postgres: PGlite | Transaction): Query {
  return async <T extends Row>(sql: string, params?: unknown[]) => {
    if (params) return (await withDetails(postgres.query<T>(sql, params))).rows
    const results = await withDetails(postgres.exec(sql))
    return (results.at(-1)?.rows ?? []) as T[]
  }
}
