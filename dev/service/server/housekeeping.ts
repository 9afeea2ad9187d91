import type { Database } from '../database/index.ts'

const SECOND = 1_000
const HOUR = 3_600 * SECOND

/** What a hosted project has scheduled jobs for; and fresh statistics, which an embedded Postgres never makes itself. */
export function startHousekeeping({
  query,
  url,
  serviceKey,
}: Pick<Database, 'query'> & { url: string; serviceKey: string }) {
  const every = (wait: number, work: () => Promise<unknown>) =>
    setInterval(() => void work().catch((error) => console.error('Housekeeping:', error)), wait)
  const timers = [
    every(15 * SECOND, () => query('select private.housekeeping()')),
    every(HOUR / 6, () => query('analyze')),
    every(HOUR, () => query('delete from auth.sessions where not_after < now()')),
    every(HOUR, () => {
      const headers = { apikey: serviceKey, Authorization: `Bearer ${serviceKey}` }
      return fetch(`${url}/functions/v1/media-sweep`, { method: 'POST', headers })
    }),
  ]
  return { stop: () => timers.forEach(clearInterval) }
}
