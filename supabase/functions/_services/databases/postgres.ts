import { Socket } from 'node:net'
import pg from 'pg'
import {
  type Access,
  CONNECTING_MS,
  type Database,
  DatabaseFailure,
  READING_MS,
  type Value,
} from './database.ts'
import { guard } from './guard.ts'

export async function openPostgres(access: Access): Promise<Database> {
  const client = await connect(access).catch((error: { code?: string }) => {
    // unknown login, unknown database, or one that isn't for this login
    throw new DatabaseFailure(/^(28|3D|42)/.test(error.code ?? '') ? 'rejected' : 'unreachable')
  })
  client.on('error', () => {}) // whoever reads next hears of it
  await client
    .query(`begin read only; set local statement_timeout = ${READING_MS}; savepoint reading`)
    .catch(() => {
      throw new DatabaseFailure('unreachable')
    })
  return {
    engine: 'postgres',
    name: access.database,
    async read(text, values = []) {
      try {
        return (await client.query<Value[]>({ text, values, rowMode: 'array' })).rows
      } catch (error) {
        await client.query('rollback to reading') // what fails, fails alone
        throw (error as { code?: string }).code === '57014' ? new DatabaseFailure('slow') : error
      }
    },
    close: () => void client.end().catch(() => {}),
  }
}

/** Sealed where the server can do that. Its certificate is mostly of its own making: nobody vouches for it. */
async function connect({ host, port, username, password, database }: Access) {
  const open = async (ssl: pg.ClientConfig['ssl']) => {
    const client = new pg.Client({
      host,
      port,
      user: username,
      password,
      database,
      ssl,
      stream: () => guard(new Socket()),
      connectionTimeoutMillis: CONNECTING_MS,
      types: { getTypeParser: () => String },
    })
    await client.connect()
    return client
  }
  return open({ rejectUnauthorized: false }).catch((error: Error) => {
    if (/does not support SSL/i.test(error.message)) return open(false)
    throw error
  })
}
