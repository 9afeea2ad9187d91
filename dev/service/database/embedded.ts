import { existsSync, renameSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { PGlite, type PGliteOptions, type Transaction } from '@electric-sql/pglite'
import { createCluster } from './blank.ts'
import type { Database, Query, Row } from './types.ts'
import { lockDirectory } from './lock.ts'
import { guardStack, refuseNesting } from './stack.ts'
import { parsers, withDetails } from './values.ts'

const options: PGliteOptions = {
  // a third less memory, and nobody on one machine feels it
  startParams: [...PGlite.defaultStartParams, '-c', 'shared_buffers=16MB', '-c', 'TimeZone=UTC'],
  parsers,
}

/** Postgres inside this process: in a folder, or in memory when none is given. */
export async function openEmbedded(directory?: string): Promise<Database> {
  const unlock = directory ? lockDirectory(directory) : undefined
  try {
    const postgres = directory
      ? await PGlite.create({ ...options, dataDir: await dataIn(directory) })
      : await createCluster(options)
    forgetRowTypes(postgres)
    guardStack(postgres)
    return {
      query: queryOn(postgres),
      transaction: (run) => withDetails(postgres.transaction((transaction) => run(queryOn(transaction)))),
      listen: (channel, heard) => postgres.listen(channel, heard),
      async close() {
        await postgres.close()
        unlock?.()
      },
    }
  } catch (error) {
    unlock?.()
    throw error
  }
}

/** Laid out under another name first: a half-made folder, left by a process killed at its first start, never opens. */
async function dataIn(directory: string) {
  const data = join(directory, 'postgres')
  if (!existsSync(data)) {
    const draft = `${data}.new`
    rmSync(draft, { recursive: true, force: true })
    await (await createCluster({ ...options, dataDir: draft })).close()
    renameSync(draft, data)
  }
  return data
}

/**
 * Each query copies the list of types that it may have to read. It also holds the rows of every table there is, and
 * copying it took several times as long as a short query.
 */
function forgetRowTypes(postgres: PGlite) {
  const builtIn = Object.entries(postgres.parsers).filter(([type]) => Number(type) < 10_000)
  postgres.parsers = Object.fromEntries(builtIn)
}

function queryOn(postgres: PGlite | Transaction): Query {
  return async <T extends Row>(sql: string, params?: unknown[]) => {
    refuseNesting([sql, ...(params ?? [])])
    if (params) return (await withDetails(postgres.query<T>(sql, params))).rows
    const results = await withDetails(postgres.exec(sql))
    return (results.at(-1)?.rows ?? []) as T[]
  }
}
