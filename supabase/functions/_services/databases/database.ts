import type { Server } from '../ssh/client.ts'

export type Engine = 'mysql' | 'postgres'

export type Access = {
  engine: Engine
  host: string
  port: number
  username: string
  password: string
  /** Empty where the server may choose: the only one that this login sees. */
  database: string
  /** The server from which it is reached when the outside can't; MySQL alone. */
  through?: Server
}

export type Value = string | null

/** One conversation with a database, in which nothing can be written. */
export type Database = {
  engine: Engine
  name: string
  /** Values as text, in the order asked for. */
  read: (sql: string, values?: string[]) => Promise<Value[][]>
  close: () => void
}

export class DatabaseFailure extends Error {
  readonly reason: 'address' | 'unreachable' | 'rejected' | 'name_required' | 'slow'

  constructor(reason: DatabaseFailure['reason']) {
    super(`database: ${reason}`)
    this.reason = reason
  }
}

export const CONNECTING_MS = 10_000
export const READING_MS = 8_000
