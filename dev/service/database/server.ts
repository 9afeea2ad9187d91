import { hostname } from 'node:os'
import pg from 'pg'
import type { Database, Query, Row } from './types.ts'
import { parsers, withDetails } from './values.ts'

const types = {
  getTypeParser: (type: number, format?: 'text' | 'binary') =>
    parsers[type] ?? pg.types.getTypeParser(type, format),
}

/** A Postgres server of its own, reached by its address. */
export async function openServer(url: string): Promise<Database> {
  const settings = {
    connectionString: url,
    application_name: `process ${process.pid} on ${hostname()}`,
    options: '-c timezone=UTC -c jit=off',
    keepAlive: true,
    types,
  }
  const guard = await lockServer(settings)
  const pool = new pg.Pool({ ...settings, max: 8, statement_timeout: 8_000 })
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
    listen: (channel, heard) => listen(settings, channel, heard),
    async close() {
      await pool.end()
      await guard.end()
    },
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

/** Each change is taken once: of two services on one database, each would tell its pages only half of them. */
async function lockServer(settings: pg.ClientConfig) {
  const client = new pg.Client(settings)
  client.on('error', () => {})
  await client.connect()
  const { rows } = await client.query<{ mine: boolean; holder: string }>(`
    select pg_try_advisory_lock(7400) as mine, (select a.application_name from pg_locks l join pg_stat_activity a using (pid)
      where l.locktype = 'advisory' and l.objid = 7400 and l.granted and l.pid <> pg_backend_pid()
        and l.database = (select oid from pg_database where datname = current_database())) as holder`)
  if (rows[0].mine) return client
  await client.end()
  throw new Error(`The service of ${rows[0].holder} is using this database: stop it first.`)
}

/** Listens on a connection of its own and, when that is lost, on the next one. */
async function listen(settings: pg.ClientConfig, channel: string, heard: (payload: string) => void) {
  let client: pg.Client | undefined
  let closed = false
  let retry: NodeJS.Timeout | undefined

  async function connect() {
    const next = new pg.Client(settings)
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
