import type { Platform } from '../../_platform/platform.ts'
import type { PermissionKey } from '../rules/forms.ts'

/** What one agent may do with one tool, through one service where the tool needs one. */
export type Right = {
  key: string
  operation: PermissionKey
  dangerous: boolean
  connectionId: string | null
  /** "asked": a person has to agree each time. */
  word: 'free' | 'asked' | 'refused'
}

export const readRights = ({ query }: Pick<Platform, 'query'>, room: string, agent: string) =>
  query<Right>(
    `select t.key, t.operation, t.dangerous, c.id as "connectionId", private.tool_right($1, $2, t.key, c.id) as word
    from private.ai_tools t left join (
      select c.id, c.connection_type from public.ai_project_connections c
      join public.ai_room_connection_grants g on g.connection_id = c.id
      where g.conversation_id = $1 and c.status = 'connected') c on c.connection_type = any (t.connection_types)
    where t.connection_types = '{}' or c.id is not null`,
    [room, agent],
  )

/** Tools that whoever switched a schedule on has agreed to beforehand. */
export async function readAgreed(
  { query }: Pick<Platform, 'query'>,
  runId: string | null,
): Promise<string[]> {
  if (!runId) return []
  const [flow] = await query<{ keys: string[] | null }>(
    `select array(select jsonb_array_elements_text(w.policy #> '{automationAuthorization,toolKeys}')) as keys
    from public.ai_room_workflow_runs r join public.ai_room_workflows w on w.id = r.workflow_id
    where r.id = $1 and (w.policy #>> '{automationAuthorization,enabled}')::boolean
      and (w.policy #>> '{automationAuthorization,workflowVersion}')::int = w.version`,
    [runId],
  )
  return flow?.keys ?? []
}
