import type { Platform } from '../../_platform/platform.ts'
import { openCard, saidByAgents, type Task } from './task.ts'

type Flow = {
  title: string
  goal: string
  description: string
  steps: string[]
  last: string | null
  language: string | null
}

/** A run by the clock knows nothing of the room's talk: it gets the room's plan and what came of it the last time. */
export async function beginScheduled({ query, vault }: Pick<Platform, 'query' | 'vault'>, task: Task) {
  const [flow] = await query<Flow>(
    `select w.title, w.goal, w.description, array(
        select concat(s.title, ': ', s.objective, coalesce(' (' || s.agent_template_id || ')', ''))
        from public.ai_room_workflow_steps s where s.workflow_id = w.id order by s.position) as steps,
      (select t.card from private.ai_tasks t join public.ai_room_workflow_runs before on before.id = t.run_id
        where before.workflow_id = w.id and t.id <> $1 and t.status in ('completed', 'partial')
        order by t.created_at desc limit 1) as last,
      (select d.notification_language from public.devices d where d.user_id = $3 order by d.last_seen_at desc limit 1)
        as language
    from public.ai_room_workflow_runs r join public.ai_room_workflows w on w.id = r.workflow_id where r.id = $2`,
    [task.id, task.run_id, task.owner_id],
  )
  if (!flow) return
  const last = await openCard(vault, { card: flow.last })
  task.card.locale = flow.language ?? 'ru'
  if (last?.text) {
    task.log.asked.context = [saidByAgents(last.text, 'What came of it the last time')]
  }
  task.log.asked.prompt = [
    `This is a run by schedule of "${flow.title}". Nobody is waiting at the screen: do the work and give its result.`,
    `Goal: ${flow.goal}`,
    flow.description,
    flow.steps.length && `Steps:\n${flow.steps.map((step) => `- ${step}`).join('\n')}`,
  ]
    .filter(Boolean)
    .join('\n\n')
}
