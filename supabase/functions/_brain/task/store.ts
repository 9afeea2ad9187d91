import type { Platform, Query } from '../../_platform/platform.ts'
import { isOver } from '../rules/statuses.ts'
import type { Next } from './steps.ts'
import { emptyCard, newLog, openCard, openLog, sealCard, sealLog, type Task, type TaskRow } from './task.ts'

export type Store = ReturnType<typeof createStore>

const columns = `id, conversation_id, owner_id, request_key, run_id, status, revision, plan_version,
  budget_eur::float8, cost_eur::float8, card, log, lease, failures, created_at`

/** Reads and writes tasks: their texts leave and enter sealed. */
export function createStore({ query, vault }: Pick<Platform, 'query' | 'vault'>) {
  async function open(row: TaskRow): Promise<Task> {
    const card = (await openCard(vault, row)) ?? emptyCard('ru')
    const log = await openLog(vault, row)
    return { ...row, card, log: log ?? newLog({ prompt: '', context: [] }), isLost: !!row.log && !log }
  }

  /** `goesOn`: by whom it is leased; without it nobody has it afterwards. */
  async function write(query: Query, task: Task, { status, dueMs }: Next, goesOn?: boolean) {
    const { card, log } = task
    const questions = Object.fromEntries(card.questions.map((one) => [one.questionId, one.version]))
    const waitsFor = {
      ...(card.questions.length && { questions }),
      ...(card.review && { review: card.review.id }),
    }
    const [row] = await query<TaskRow>(
      `update private.ai_tasks set status = $3, card = $4, log = $5, waits_for = $6::text::jsonb, cost_eur = $7,
        failures = $8, due_at = case when $9::float8 is null then null else now() + make_interval(secs => $9 / 1000) end,
        lease = case when $10 then lease end, leased_until = case when $10 then now() + interval '3 minutes' end,
        plan_version = $11, revision = revision + 1
      where id = $1 and ($2::uuid is null or lease = $2) returning ${columns}`,
      [
        task.id,
        goesOn === undefined ? null : task.lease,
        status,
        await sealCard(vault, card),
        isOver(status) ? null : await sealLog(vault, log),
        JSON.stringify(waitsFor),
        task.cost_eur,
        task.failures,
        dueMs,
        !!goesOn,
        task.plan_version,
      ],
    )
    return row
  }

  return {
    /** The next one that is due, or this one; for three minutes it is nobody else's. */
    async claim(wanted?: string): Promise<Task | undefined> {
      const [row] = await query<TaskRow>(`select ${columns} from private.claim_ai_task($1)`, [wanted ?? null])
      return row && open(row)
    },

    /** Gives the task as it stands then; nothing when a person or another worker was faster, and this step counts for nothing. */
    async save(task: Task, next: Next, goesOn: boolean): Promise<Task | undefined> {
      const row = await write(query, task, next, goesOn)
      return row && { ...row, card: task.card, log: task.log }
    },

    /** Takes the lease away from whoever works on it. */
    write: (inside: Query, task: Task, next: Next) => write(inside, task, next),

    open,
    columns,
  }
}
