import type { Platform } from '../../_platform/platform.ts'
import type { ToolOutcome } from '../tools/tool.ts'
import type { Right } from './rights.ts'
import type { Task, ToolCall } from './task.ts'

type Begun = { id: string; state: 'started' | 'succeeded' | 'failed'; result: string | null; mine: boolean }

/** Uses of tools are written down before they begin: whoever goes on after a crash knows what may have happened. */
export const createOperations = ({ query, vault }: Pick<Platform, 'query' | 'vault'>) => ({
  async begin(task: Task, call: ToolCall, { key, operation }: Right) {
    const [begun] = await query<Begun>(
      `with begun as (
        insert into private.ai_operations (task_id, call_id, plan_version, tool_key, operation)
        values ($1, $2, $3, $4, $5) on conflict do nothing returning id, state, result)
      select id, state, result, true as mine from begun union all
      select id, state, result, false from private.ai_operations where task_id = $1 and call_id = $2`,
      [task.id, call.id, task.plan_version, key, operation],
    )
    const { id, state, result, mine } = begun
    return { id, state, mine, text: result ? await vault.open(result) : '' }
  },

  async end(id: string, state: 'succeeded' | 'failed', { text, costEur = 0 }: ToolOutcome) {
    await query('update private.ai_operations set state = $2, result = $3, cost_eur = $4 where id = $1', [
      id,
      state,
      await vault.seal(text),
      costEur,
    ])
  },
})
