import type { Platform, Query } from '../_platform/platform.ts'
import { readStrategy } from './model/strategy.ts'
import type { Autonomy, ModelStrategy } from './rules/forms.ts'
import type { MessageAgent } from './rules/wire.ts'

export type RoomAgent = MessageAgent & {
  instructions: string
  responseStyle: string
  restrictions: string[]
  strategy: ModelStrategy | null
}

/** A service that the room may use. */
export type RoomConnection = {
  id: string
  type: string
  name: string
  projectId: string
}

export type Room = {
  id: string
  objective: string
  autonomy: Autonomy
  strategy: ModelStrategy | null
  mayReadWeb: boolean
  mayMakeImages: boolean
  /** Messages go by themselves here: nothing of them is to be remembered. */
  forgets: boolean
  agents: RoomAgent[]
  connections: RoomConnection[]
  memories: string[]
  /** The steps of its lasting plan. */
  plan: string[]
  /** Whether this person may change its agents and their plan. */
  mayPlan: boolean
}

const MEMORIES = 50

type AgentRow = {
  id: string
  name: string
  role: string
  avatar_url: string | null
  instructions: string
  response_style: string | null
  restrictions: string[]
  strategy: unknown
}

/** All that an agent gets to know of the room, for the person who asks. */
export async function readRoom({ query }: Pick<Platform, 'query'>, id: string, owner: string): Promise<Room> {
  const [[room], agents, connections, memories] = await Promise.all([
    query<{
      allow_web: boolean
      allow_images: boolean
      retention_minutes: number | null
      objective: string | null
      autonomy_level: Autonomy | null
      model_strategy: unknown
      plan: string[]
      may_plan: boolean
    }>(
      `select r.allow_web, r.allow_images, c.retention_minutes, b.objective, b.autonomy_level, b.model_strategy,
        private.manages_agents($2, r.conversation_id) as may_plan,
        array(select concat(s.step_key, ': ', s.title, coalesce(' (' || s.agent_template_id || ')', ''))
          from public.ai_room_workflows w join public.ai_room_workflow_steps s on s.workflow_id = w.id
          where w.conversation_id = r.conversation_id and w.status = 'active' order by s.position) as plan
      from public.ai_rooms r join public.conversations c on c.id = r.conversation_id
      left join public.ai_room_brains b using (conversation_id) where r.conversation_id = $1`,
      [id, owner],
    ),
    readAgents(query, id, owner),
    query<RoomConnection>(
      `select c.id, c.connection_type as type, coalesce(c.display_name, c.connection_type) as name,
        c.project_id as "projectId"
      from public.ai_room_connection_grants g join public.ai_project_connections c on c.id = g.connection_id
      where g.conversation_id = $1 and c.status = 'connected' order by c.created_at`,
      [id],
    ),
    query<{ text: string }>(
      `select safe_memory ->> 'text' as text from public.ai_agent_memory_scopes
      where conversation_id = $1 and owner_id = $2 and status = 'active' order by updated_at desc limit ${MEMORIES}`,
      [id, owner],
    ),
  ])
  if (!room) throw new Error('This conversation is no AI room.')
  return {
    id,
    objective: room.objective ?? '',
    autonomy: room.autonomy_level ?? 'approval',
    strategy: readStrategy(room.model_strategy),
    mayReadWeb: room.allow_web,
    mayMakeImages: room.allow_images,
    forgets: !!room.retention_minutes,
    agents,
    connections,
    memories: memories.map(({ text }) => text),
    plan: room.plan,
    mayPlan: room.may_plan,
  }
}

/** As whoever added an agent took it over: its author may have changed it since. */
async function readAgents(query: Query, room: string, owner: string): Promise<RoomAgent[]> {
  const rows = await query<AgentRow>(
    `select t.id, coalesce(i.name, t.name) as name, t.avatar_url,
      case when t.owner_id is null then t.role else coalesce(i.purpose, t.role) end as role,
      coalesce(i.instructions, t.instructions) as instructions,
      coalesce(i.response_style, t.response_style) as response_style,
      coalesce(i.restrictions, t.restrictions) as restrictions,
      coalesce(p.strategy, i.model_strategy, t.model_strategy) as strategy
    from private.room_agents a join public.ai_agent_templates t on t.id = a.template_id
    left join lateral private.agent_as_taken(a.conversation_id, t.id, a.instance_id) i on true
    left join public.ai_agent_model_preferences p on p.template_id = t.id and p.owner_id = $2
    where a.conversation_id = $1 order by t.name`,
    [room, owner],
  )
  return rows.map((row) => ({
    id: row.id,
    name: row.name,
    role: row.role,
    emoji: row.avatar_url && !row.avatar_url.includes('/') ? row.avatar_url : '🤖',
    instructions: row.instructions,
    responseStyle: row.response_style ?? '',
    restrictions: row.restrictions,
    strategy: readStrategy(row.strategy),
  }))
}
