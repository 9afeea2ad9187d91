import type { Database } from '../database/index.ts'

const EVERY_MS = 15_000
const ANALYZE_EVERY_MS = 10 * 60_000

/** What a hosted project has a scheduled job for; and fresh statistics, which an embedded Postgres never makes itself. */
export function startHousekeeping({ query }: Pick<Database, 'query'>) {
  const later = (sql: string, wait: number) =>
    setInterval(() => void query(sql).catch((error) => console.error('Housekeeping:', error)), wait)
  const timers = [later('select private.housekeeping()', EVERY_MS), later('analyze', ANALYZE_EVERY_MS)]
  return { stop: () => timers.forEach(clearInterval) }
}
