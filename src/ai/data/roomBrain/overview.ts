/*
 * Answers what a room's Brain is, plans, remembers and has lately done, by laying the service's
 * rows over a view worked out from the room's settings. The room, its installed agents and the
 * stored rows are loaded side by side; a stored workflow then needs a second round for its steps.
 * Without a backend, a Brain row or the tables, the local view is the whole answer. JSON columns
 * are typed as unknown and go through the row helpers, so a badly formed value falls back or is
 * dropped instead of reaching the screens.
 */
import type { RoomScheduleOptions } from '../../../../supabase/functions/_brain/rules/forms.ts'
import { roomScheduleOptions } from '../../../../supabase/functions/_brain/rules/schedule.ts'
import { isMissingTable } from '../../../service/errors.ts'
import { answer } from '../../../service/requests.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { Market } from '../market/index.ts'
import type {
  BrainEventType,
  RoomBrainEvent,
  RoomBrainOverview,
  RoomMemory,
  RoomMemoryStatus,
  RoomWorkflow,
} from '../records/index.ts'
import type { Rooms } from '../rooms/index.ts'
import { isText, oneOf, type Row, rowOf, textOf, textsOf } from '../rows/index.ts'
import { localBrainOverview } from './localView.ts'
import { memoryContent } from './memory.ts'

/**
 * An event whose type isn't matched here is left out of the overview, so a new type has to be
 * added before it shows.
 */
const EVENTS: readonly BrainEventType[] = [
  'intent_resolved',
  'capabilities_resolved',
  'plan_ready',
  'consultant_assigned',
  'tool_verified',
  'waiting_input',
  'waiting_approval',
  'verifier_passed',
  'verifier_blocked',
  'runtime_cancelled',
  'capability_agent_installed',
]
const MEMORIES = 100
/**
 * Applied by the query, before unknown types are dropped, so fewer events than this may come out.
 */
const SHOWN_EVENTS = 30
/**
 * Times and authorized tools beyond these caps are cut off, not refused.
 */
const TIMES = 24
const TOOLS = 100

type BrainRow = {
  conversation_id: string
  display_name: string
  icon_key: string
  objective: string
  autonomy_level: string
  status: string
  memory_version: number
  workflow_version: number
  safe_memory: unknown
  updated_at: string
}
/**
 * Both JSON columns end up in the trigger: the definition says when it fires, the policy which
 * tools it may use.
 */
type FlowRow = Pick<RoomWorkflow, 'id' | 'version' | 'title' | 'goal' | 'description' | 'status'> & {
  trigger_definition: unknown
  policy: unknown
  compiled_from: string
  created_at: string
}
type StepRow = {
  id: string
  step_key: string
  position: number
  title: string
  objective: string
  agent_template_id: string | null
  connection_types: unknown
  tool_keys: unknown
  risk_level: string
  approval_policy: string
  waiting_mode: string
}
type MemoryRow = {
  id: string
  conversation_id: string
  version: number
  agent_template_id: string | null
  scope_type: string
  status: RoomMemoryStatus
  source_type: string
  safe_memory: unknown
  updated_at: string
}
type Step = RoomWorkflow['steps'][number]

export function createBrainOverview({
  backend,
  asker,
  getRoom,
  listAgentsInRoom,
}: AiDataFoundation & Rooms & Market) {
  // Needs a backend: it is reached only through `stored`, which is called only when there is one.
  // Steps and their dependencies are read together, as both hang on the workflow's id alone.
  async function readWorkflow(row: FlowRow): Promise<RoomWorkflow> {
    const [steps, needs] = await Promise.all([
      answer<StepRow[]>(
        backend!
          .from('ai_room_workflow_steps')
          .select(
            'id,step_key,position,title,objective,agent_template_id,connection_types,tool_keys,risk_level,approval_policy,waiting_mode',
          )
          .eq('workflow_id', row.id)
          .order('position'),
      ),
      answer<{ step_id: string; depends_on_step_id: string }[]>(
        backend!
          .from('ai_room_workflow_step_dependencies')
          .select('step_id,depends_on_step_id')
          .eq('workflow_id', row.id),
      ),
    ])
    // Dependency rows point at step ids, while the record names step keys. With ids 7 as 'draft'
    // and 8 as 'check', a row saying 8 depends on 7 gives 'check' the dependsOn ['draft']. A
    // dependency on a step that wasn't loaded is dropped.
    const keys = new Map(steps.map((step) => [step.id, step.step_key]))
    return {
      id: row.id,
      version: row.version,
      title: row.title,
      goal: row.goal,
      description: row.description,
      status: row.status,
      compiledFrom: row.compiled_from,
      createdAt: row.created_at,
      trigger: triggerOf(row),
      steps: steps.map((step) => ({
        id: step.id,
        key: step.step_key,
        position: step.position,
        title: step.title,
        objective: step.objective,
        ...(step.agent_template_id && { agentTemplateId: step.agent_template_id }),
        dependsOn: needs
          .filter(({ step_id }) => step_id === step.id)
          .flatMap((need) => keys.get(need.depends_on_step_id) ?? []),
        connectionTypes: textsOf(step.connection_types) ?? [],
        toolKeys: textsOf(step.tool_keys) ?? [],
        risk: step.risk_level as Step['risk'],
        approval: step.approval_policy as Step['approval'],
        waitingFor: step.waiting_mode as Step['waitingFor'],
      })),
    }
  }

  /** What the service knows; nothing where it knows no Brains yet. */
  async function stored(roomId: string, userId: string | null) {
    // Of several active workflows the highest version is taken. Memories belong to a person, so
    // without a user id that query is skipped and the list is empty.
    const [[brain], [flow], memories, events] = await Promise.all([
      answer<BrainRow[]>(
        backend!
          .from('ai_room_brains')
          .select(
            'conversation_id,display_name,icon_key,objective,autonomy_level,status,memory_version,workflow_version,safe_memory,updated_at',
          )
          .eq('conversation_id', roomId),
      ),
      answer<FlowRow[]>(
        backend!
          .from('ai_room_workflows')
          .select(
            'id,version,title,goal,description,trigger_definition,policy,status,compiled_from,activated_at,created_at',
          )
          .eq('conversation_id', roomId)
          .eq('status', 'active')
          .order('version', { ascending: false })
          .limit(1),
      ),
      userId
        ? answer<MemoryRow[]>(
            backend!
              .from('ai_agent_memory_scopes')
              .select(
                'id,conversation_id,version,agent_template_id,scope_type,status,source_type,safe_memory,updated_at',
              )
              .eq('conversation_id', roomId)
              .eq('owner_id', userId)
              .order('updated_at', { ascending: false })
              .limit(MEMORIES),
          )
        : [],
      answer<{ id: number; event_type: string; safe_summary: string; created_at: string }[]>(
        backend!
          .from('ai_room_brain_events')
          .select('id,event_type,safe_summary,created_at')
          .eq('conversation_id', roomId)
          .order('created_at', { ascending: false })
          .limit(SHOWN_EVENTS),
      ),
    ])
    // Has to wait for the row above, whose id the steps are looked up by.
    const workflow = flow ? await readWorkflow(flow) : undefined
    // Without a Brain row the rest is given up too, and the caller falls back to the local view.
    return brain ? { brain, flow, workflow, memories, events } : undefined
  }

  return {
    async getRoomBrainOverview(roomId: string): Promise<RoomBrainOverview> {
      const me = asker()
      // With no backend `known` is falsy, which leads to the local view just as a missing Brain
      // does.
      const [room, installed, known] = await Promise.all([
        getRoom(roomId),
        listAgentsInRoom(roomId),
        backend &&
          stored(roomId, me.id).catch((error: unknown) => {
            // Only a missing table counts as "no Brains here"; every other error makes the whole
            // overview fail rather than pass for an empty one.
            if (isMissingTable(error)) return undefined
            throw error
          }),
      ])
      // An agent may stand in the settings, be installed, or both; the set names it once, so the
      // plan doesn't give it two steps.
      const agents = new Set([
        ...(room?.agentTemplateIds ?? []),
        ...installed.map(({ agentTemplateId }) => agentTemplateId),
      ])
      // Built even when rows were found, because its workflow stands in where the service has no
      // active one.
      const local = localBrainOverview(room && { ...room, agentTemplateIds: [...agents] })
      if (!known) return local
      // The fallback touches the workflow only: `available` below still goes by the stored row, so
      // a Brain without an active workflow shows the local plan with `available` false.
      const { brain, flow, workflow = local.workflow, memories, events } = known
      return {
        available: !!flow,
        brain: {
          conversationId: brain.conversation_id,
          displayName: brain.display_name,
          iconKey: brain.icon_key,
          objective: brain.objective,
          autonomy: brain.autonomy_level,
          status: brain.status,
          memoryVersion: brain.memory_version,
          workflowVersion: brain.workflow_version,
          updatedAt: brain.updated_at,
        },
        ...(workflow && { workflow }),
        memories: [...sharedMemory(roomId, brain), ...memories.flatMap(memoryOf)],
        events: events.flatMap((row): RoomBrainEvent[] => {
          const type = oneOf(row.event_type, EVENTS)
          return type
            ? [{ id: String(row.id), type, summary: row.safe_summary, createdAt: row.created_at }]
            : []
        }),
      }
    },
  }
}

/** What can't be read is left out: the screen on which people mend it has to open. */
function readableSchedule(definition: Row): RoomScheduleOptions {
  // Each field is parsed in a call of its own, so a throw costs just that field: with an
  // unreadable endsOn, weeklySlots and startsOn still come through.
  const fields = (['weeklySlots', 'startsOn', 'endsOn'] as const).map((name) => {
    try {
      return roomScheduleOptions({ [name]: definition[name] })
    } catch {
      return {}
    }
  })
  return Object.assign({}, ...fields) as RoomScheduleOptions
}

/**
 * Turns the stored definition and policy into the trigger that the screens get. Fields that are
 * absent are left out of the object instead of being set to undefined.
 */
function triggerOf({ version, trigger_definition, policy }: FlowRow): RoomWorkflow['trigger'] {
  const definition = rowOf(trigger_definition) ?? {}
  const rules = rowOf(policy) ?? {}
  // The first of the two that has any fields counts. An empty automationAuthorization is passed
  // over for scheduleAuthorization, but a filled one that is not enabled still wins.
  const authorized = [rules['automationAuthorization'], rules['scheduleAuthorization']]
    .map((value) => rowOf(value))
    .find((value) => value && Object.keys(value).length)
  // Any other type becomes 'manual', and that is never enabled, whatever the definition says.
  const type = oneOf(definition['type'], ['schedule', 'event']) ?? 'manual'
  const cut = (name: string, most: number) => textOf(definition[name])?.slice(0, most)
  const [timezone, schedule, event] = [cut('timezone', 80), cut('schedule', 160), cut('event', 160)]
  const times = textsOf(definition['times'])?.slice(0, TIMES)
  // An authorization holds for one version of the workflow. Given for version 3, it yields no
  // authorizedToolKeys once the workflow is at 4; at 3 the list is there, even if empty.
  const isCurrent = authorized?.['enabled'] === true && Number(authorized['workflowVersion']) === version
  return {
    type,
    enabled: type !== 'manual' && definition['enabled'] === true,
    ...(timezone !== undefined && { timezone }),
    ...(times && { times }),
    ...readableSchedule(definition),
    ...(schedule !== undefined && { schedule }),
    ...(event !== undefined && { event }),
    ...(isCurrent && { authorizedToolKeys: textsOf(authorized['toolKeys'])?.slice(0, TOOLS) ?? [] }),
  }
}

/**
 * Only text that isn't blank and lists with entries count as content. A memory of { kind: 'x',
 * notes: ' ', facts: [] } has none, and neither do numbers or nested objects make one.
 */
const hasMemoryContent = (memory: Row) =>
  memoryContent(memory).some((value) =>
    Array.isArray(value) ? value.length > 0 : isText(value) && !!value.trim(),
  )

/**
 * This memory sits in the Brain's own row and has no id, so one is made from the room's. It can't
 * be edited, and without content it yields an empty list, so no blank entry shows.
 */
function sharedMemory(roomId: string, { safe_memory, updated_at }: BrainRow): RoomMemory[] {
  const memory = rowOf(safe_memory) ?? {}
  if (!hasMemoryContent(memory)) return []
  return [
    {
      id: `brain-shared-${roomId}`,
      editable: false,
      scopeType: 'room',
      status: 'active',
      sourceType: 'brain_shared_summary',
      safeMemory: memory,
      updatedAt: updated_at,
    },
  ]
}

/**
 * Returns a list so that flatMap can drop a row: conversation summaries are left out. The version
 * goes along with the editable entries.
 */
function memoryOf(row: MemoryRow): RoomMemory[] {
  const safeMemory = rowOf(row.safe_memory) ?? {}
  if (safeMemory['kind'] === 'conversation_summary') return []
  return [
    {
      id: row.id,
      conversationId: row.conversation_id,
      version: row.version,
      editable: true,
      ...(row.agent_template_id && { agentTemplateId: row.agent_template_id }),
      scopeType: row.scope_type,
      status: row.status,
      sourceType: row.source_type,
      safeMemory,
      updatedAt: row.updated_at,
    },
  ]
}
