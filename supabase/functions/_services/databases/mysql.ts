import { createConnection } from 'node:net'
import type { Duplex } from 'node:stream'
import mysql, { type Connection, type RowDataPacket } from 'mysql2/promise'
import {
  type Access,
  CONNECTING_MS,
  type Database,
  DatabaseFailure,
  READING_MS,
  type Value,
} from './database.ts'
import { guard } from './guard.ts'

const OWN = ['information_schema', 'mysql', 'performance_schema', 'sys']
/** The limit and its error have another name in each of the two families. */
const TOO_LONG = [1969, 3024]
const SECONDS = READING_MS / 1000

/** `way`: makes a stream that leads there, where the outside has none. */
export async function openMysql(access: Access, way?: () => Promise<Duplex>): Promise<Database> {
  const connection = await connect(access, way).catch((error: { code?: string }) => {
    const isRefused = /ACCESS_DENIED|BAD_DB|NOT_SUPPORTED_AUTH/.test(error.code ?? '')
    throw new DatabaseFailure(isRefused ? 'rejected' : 'unreachable')
  })
  connection.on('error', () => {}) // whoever reads next hears of it
  const read = async (sql: string, values: string[] = []) => {
    try {
      const [rows] = await connection.execute<RowDataPacket[][]>({ sql, rowsAsArray: true }, values)
      return rows as unknown as Value[][]
    } catch (error) {
      throw TOO_LONG.includes((error as { errno: number }).errno) ? new DatabaseFailure('slow') : error
    }
  }
  try {
    const name = access.database || (await onlyDatabase(read))
    if (!access.database) await connection.changeUser({ database: name })
    await connection.query(
      `set autocommit = 1 /*M! , max_statement_time = ${SECONDS} */ /*!50708 , max_execution_time = ${READING_MS} */`,
    )
    await connection.query('start transaction read only')
    return { engine: 'mysql', name, read, close: () => connection.destroy() }
  } catch (error) {
    connection.destroy()
    throw error
  }
}

async function onlyDatabase(read: Database['read']): Promise<string> {
  const found = (await read('select schema_name from information_schema.schemata')).flatMap(([name]) =>
    name && !OWN.includes(name) ? name : [],
  )
  if (found.length !== 1) throw new DatabaseFailure(found.length ? 'name_required' : 'rejected')
  return found[0]
}

/** Sealed where the server can do that. Its certificate is mostly of its own making: nobody vouches for it. */
async function connect(
  { host, port, username, password, database }: Access,
  way?: () => Promise<Duplex>,
): Promise<Connection> {
  const open = async (ssl?: { rejectUnauthorized: false }) =>
    mysql.createConnection({
      host,
      port,
      user: username,
      password,
      database: database || undefined,
      ssl,
      stream: guard((await way?.()) ?? createConnection({ host, port })),
      connectTimeout: CONNECTING_MS,
    })
  return open({ rejectUnauthorized: false }).catch((error: { code?: string }) => {
    if (error.code === 'HANDSHAKE_NO_SSL_SUPPORT') return open()
    throw error
  })
}
