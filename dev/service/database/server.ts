import pg from 'pg'
import type { Database, Query, Row } from './index.ts'
import { parsers, withDetails } from './values.ts'

const types = {
  getTypeParser: (type: number, format?: 'text' | 'binary') =>
    parsers[type] ?? pg.types.getTypeParser(type, format),
} as pg.CustomTypesConfig

/** A Postgres server of its own, reached by its address. */
export async function openServer(url: string): Promise<Database> {
  const pool = new pg.Pool({ connectionString: url, types, max: 8, statement_timeout: 8_000 })
  pool.on('error', () => {}) // a broken idle connection is replaced at the next query

  return {
    query: queryOn(pool),
    async transaction(run) {
      const client = await pool.connect()
      let broken: Error | undefined
      try {
        await client.query('begin')
        const result = await run(queryOn(client))
        await client.query('commit')
        return result
      } catch (error) {
        await client.query('rollback').catch((failure: Error) => (broken = failure))
        throw error
      } finally {
        client.release(broken)
      }
    },
    listen: (channel, heard) => listen(url, channel, heard),
    close: () => pool.end(),
  }
}

function queryOn(connection: pg.Pool | pg.PoolClient): Query {
  return async <T extends Row>(sql: string, params?: unknown[]) => {
    const result = await withDetails<pg.QueryResult<T> | pg.QueryResult<T>[]>(
      connection.query<T>(sql, params),
    )
    return (Array.isArray(result) ? result.at(-1)?.rows : result.rows) ?? []
  }
}

/** Listens on a connection of its own and, when that is lost, on the next one. */
async function listen(url: string, channel: string, heard: (payload: string) => void) {
  let client: pg.Client | undefined
  let closed = false
  let retry: NodeJS.Timeout | undefined

  async function connect() {
    const next = new pg.Client({ connectionString: url, keepAlive: true })
    next.on('notification', ({ payload }) => heard(payload ?? ''))
    next.on('error', () => {}) // 'end' follows and connects anew
    await next.connect()
    next.on('end', again)
    client = next
    await next.query(`listen ${pg.escapeIdentifier(channel)}`)
  }

  function again() {
    if (closed) return
    retry = setTimeout(() => {
      // whatever was announced meanwhile is waiting, so the listener is told once
      connect().then(() => heard(''), again)
    }, 1_000)
  }

  await connect()
  return async () => {
    closed = true
    clearTimeout(retry)
    await client?.end()
  }
}
