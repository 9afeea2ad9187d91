import type { Database } from '../database/index.ts'
import { report } from './report.ts'

const SECOND = 1_000
const HOUR = 3_600 * SECOND

/** What a hosted project has scheduled jobs for. */
export function startHousekeeping({
  query,
  url,
  serviceKey,
}: Pick<Database, 'query'> & { url: string; serviceKey: string }) {
  const every = (wait: number, work: () => Promise<unknown>) =>
    setInterval(() => void work().catch((error) => report('Housekeeping', error)), wait)

  async function run(name: string) {
    const headers = { apikey: serviceKey, Authorization: `Bearer ${serviceKey}` }
    const response = await fetch(`${url}/functions/v1/${name}`, { method: 'POST', headers })
    await response.body?.cancel()
    if (!response.ok) throw new Error(`${name} answered ${response.status}.`)
  }

  /** An embedded Postgres has nobody who clears away dead rows and counts the living, and slows down ten times. */
  async function tidyTables() {
    const tables = await query<{ name: string }>(
      `select format('%I.%I', schemaname, relname) as name from pg_stat_user_tables
      where (n_dead_tup > 50 + 0.2 * n_live_tup or n_mod_since_analyze > 50 + 0.1 * n_live_tup)
        and not exists (select from pg_stat_activity where backend_type = 'autovacuum launcher')`,
    )
    // one after another, so that requests find their turn between them
    for (const { name } of tables) await query(`vacuum analyze ${name}`)
  }

  const timers = [
    every(15 * SECOND, () => query('select private.housekeeping()')),
    // apart from the rest: one bad schedule must not keep what has to go
    every(15 * SECOND, async () => {
      await query('select private.start_due_runs()')
      const [{ waits }] = await query<{ waits: boolean }>('select private.ai_work_waits() as waits')
      if (waits) await run('ai-brain')
    }),
    every(10 * SECOND, tidyTables),
    every(HOUR, () =>
      query(`delete from auth.sessions where not_after < now();
        delete from auth.one_time_tokens where created_at < now() - interval '1 hour'`),
    ),
    every(HOUR, () => run('media-sweep')),
    every(15 * SECOND, () => run('cloud-webhooks')),
    every(HOUR, () => run('ai-models')),
  ]
  // settings may name other models than before
  if (process.env['TALVEK_AI_URL']) void run('ai-models').catch((error) => report('Housekeeping', error))
  return { stop: () => timers.forEach(clearInterval) }
}
