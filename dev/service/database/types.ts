export type Row = Record<string, unknown>

/**
 * Without `params` the text may hold several statements: they run as one transaction and the last one's rows
 * come back. Times arrive as text, json parsed, bigint as number. Errors carry `code`, `message`, `details`, `hint`.
 */
export type Query = <T extends Row = Row>(sql: string, params?: unknown[]) => Promise<T[]>

export type Database = {
  query: Query
  /** All statements on one connection, committed together; never call the outer query inside. */
  transaction: <T>(run: (query: Query) => Promise<T>) => Promise<T>
  /** Called after each NOTIFY on the channel. */
  listen: (channel: string, heard: (payload: string) => void) => Promise<() => Promise<void>>
  close: () => Promise<void>
}
