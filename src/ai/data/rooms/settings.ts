/*
 * Saves, reads, moves and deletes the settings of AI rooms, in the service when there is a
 * `backend` and in this computer's workspace. A save joins the project and installs the agents
 * side by side, then confirms the autonomy, saves the plan and only at the end updates the local
 * copy. Reading merges the two sources, with the service's rows going before local values. The
 * writing methods take `asker()` before their first wait, so the local change stays tied to the
 * person who began it, and they make `overviews` forget the room afterwards.
 */
import { SHARED_CONNECTION_TYPES } from '../../../../supabase/functions/_brain/rules/connections.ts'
import type { Autonomy, RoomWorkflowPlan } from '../../../../supabase/functions/_brain/rules/forms.ts'
import { VERIFY_STEP } from '../../../../supabase/functions/_brain/rules/roomSetup.ts'
import { allEnded } from '../../../lib/work/allEnded.ts'
import { isMissingFunction } from '../../../service/errors.ts'
import { answer } from '../../../service/requests.ts'
import type { Agents } from '../agents/index.ts'
import { DEFAULT_VIDEO_GENERATOR_ID, isVideoGeneratorId } from '../catalogue/index.ts'
import { refreshInstalledListingIds } from '../foundation/installations.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { Asker } from '../foundation/workspace.ts'
import type { ProjectData } from '../projects/index.ts'
import type { AgentTemplate, AiRoomSettings, LocalAiWorkspace, ModelStrategy } from '../records/index.ts'
import { readModelStrategy } from '../rows/index.ts'
import { buildRoomBrainPlan } from './plan.ts'

type Needs = AiDataFoundation & Agents & Pick<ProjectData, 'listProjectConnections'>

/**
 * Permission mode written on a room's grants for each degree of autonomy. The `Record` type makes
 * the compiler ask for an entry when a new degree is added.
 */
const GRANTS: Record<Autonomy, string> = { advice: 'read_only', approval: 'approval', autonomous: 'auto' }
/**
 * Used twice: to call the function, and to recognise in an error message that this very function
 * is missing.
 */
const SAVE_PLAN = 'save_ai_room_brain_plan'
/**
 * Matched against the text of the service's error. If that wording changes, a refused tool makes
 * the save fail instead of leading to a plan without tools.
 */
const TOOL_REFUSED = /workflow (agent cannot use a declared tool|contains an unavailable tool)/i

/** What makes a chat an AI room: its task, its agents, its project and how freely they act. */
export function createRoomSettings(needs: Needs) {
  // No `backend` means that rooms live on this computer only. The helpers that write `backend!`
  // are reached only after a check that there is one.
  const { backend, asker, overviews, timestamp } = needs

  // Success alone is not enough: the reply has to name the same room and the same autonomy. An
  // empty reply is an error too.
  async function confirmAutonomy(roomId: string, autonomy: Autonomy) {
    const reply = await answer<{ roomId?: string; autonomy?: string } | null>(
      backend!.rpc('set_ai_room_autonomy', { target_conversation_id: roomId, target_autonomy: autonomy }),
    )
    if (reply?.roomId !== roomId || reply.autonomy !== autonomy) throw new Error('room_autonomy_unconfirmed')
  }

  /** The service takes it out of any other one. */
  async function linkProject({ roomId, projectId, task, category, autonomy }: AiRoomSettings) {
    const row = {
      project_id: projectId,
      conversation_id: roomId,
      task,
      category,
      autonomy_level: autonomy,
      connection_grants_required: true,
    }
    // The conflict is on the pair of project and chat, so saving again in the same project updates
    // the row, while another project means a new row.
    await answer(backend!.from('ai_project_rooms').upsert(row, { onConflict: 'project_id,conversation_id' }))
  }

  // A function and not a value, because each use begins a query of its own.
  const grants = () => backend!.from('ai_room_connection_grants')

  /** Exactly these services of its project: what it had before, and no longer needs, is taken back first. */
  async function grantConnections(room: AiRoomSettings, userId: string) {
    // Only connected services of the room's project count. A wanted kind that is not connected
    // there gets no grant and raises no error; with no wanted kinds the query is skipped.
    const connections = room.connectionTypes.length
      ? await answer<{ id: string }[]>(
          backend!
            .from('ai_project_connections')
            .select('id')
            .eq('project_id', room.projectId!)
            .eq('status', 'connected')
            .in('connection_type', room.connectionTypes),
        )
      : []
    const ids = connections.map(({ id }) => id)
    const others = grants().delete().eq('conversation_id', room.roomId)
    // With no ids the list is `()`, which excludes nothing, so all the room's grants are removed.
    // That is how a room gives up its last service.
    await answer(others.not('connection_id', 'in', `(${ids.join(',')})`))
    if (!ids.length) return
    // Grants that stay are written again as well, so their permission mode follows a changed
    // autonomy.
    const rows = ids.map((id) => ({
      conversation_id: room.roomId,
      connection_id: id,
      permission_mode: GRANTS[room.autonomy],
      granted_by: userId,
      updated_at: timestamp(),
    }))
    await answer(grants().upsert(rows, { onConflict: 'conversation_id,connection_id' }))
  }

  // The link comes first, so the grants are given for services of a project that the room already
  // belongs to.
  async function joinProject(room: AiRoomSettings, me: Asker) {
    await linkProject(room)
    await grantConnections(room, me.requireId())
  }

  /** Kinds of the services that a room may use, as far as this person sees its project. */
  async function grantedTypes(roomId: string): Promise<string[]> {
    const given = await answer<{ connection_id: string }[]>(
      grants().select('connection_id').eq('conversation_id', roomId),
    )
    // Connections this person may not see are missing from the second answer, so the result can be
    // shorter than the list of grants.
    const ids = given.map((row) => row.connection_id)
    if (!ids.length) return []
    const connections = await answer<{ connection_type: string }[]>(
      backend!.from('ai_project_connections').select('connection_type').in('id', ids),
    )
    // Two connections of the same kind count once.
    return [...new Set(connections.map((row) => row.connection_type))]
  }

  /** Kinds of services that the room's plan needs; nothing as long as it has none. */
  async function plannedTypes({ roomId, workflow }: AiRoomSettings): Promise<string[] | undefined> {
    // another computer, or the Brain, may have changed it since
    const [flow] = backend
      ? await answer<{ id: string }[]>(
          backend.from('ai_room_workflows').select('id').eq('conversation_id', roomId).eq('status', 'active'),
        )
      : []
    // Without an active plan in the service, the plan at hand decides. `undefined` means that
    // there is no plan at all and lets the caller fall back on the room's own list; an empty array
    // means that the plan needs nothing, and is not replaced.
    if (!flow) return workflow?.steps.flatMap((step) => step.connectionTypes)
    const steps = await answer<{ connection_types: string[] }[]>(
      backend!.from('ai_room_workflow_steps').select('connection_types').eq('workflow_id', flow.id),
    )
    return steps.flatMap((step) => step.connection_types)
  }

  async function installAgents({ roomId, agentTemplateIds, autonomy }: AiRoomSettings, me: Asker) {
    // An unknown id leaves a gap in this list instead of an error, which the count below turns
    // into one.
    const templates = await Promise.all(agentTemplateIds.map(needs.getAgentTemplate))
    // The same permissions go into the agent's instance and into the ceiling of its installation,
    // so the two agree. The instance is made first because the row carries its id.
    const install = async (template: AgentTemplate) => {
      const permissions = await needs.getAgentPermissions(template.id)
      const instance = await needs.upsertUserAgentInstance(template, me.requireId(), permissions)
      return {
        conversation_id: roomId,
        template_id: template.id,
        instance_id: instance ?? null,
        installed_by: me.requireId(),
        autonomy_level: autonomy,
        permission_ceiling: permissions,
        updated_at: timestamp(),
      }
    }
    // Compared before any instance is made: one unknown agent stops the whole team while nothing
    // of it has been written.
    const known = templates.filter((template) => !!template)
    // its plan would have a step that nobody does
    if (known.length < templates.length) throw new Error('agent_not_found')
    const rows = await allEnded(known.map(install))
    // One request for the whole team. It adds installations or updates those that exist, so a
    // repeated save makes no duplicates; it removes none.
    await answer(
      backend!
        .from('ai_room_agent_installations')
        .upsert(rows, { onConflict: 'conversation_id,template_id' }),
    )
  }

  /** A plan with tools that the service refuses goes without them: the Brain still coordinates the agents. */
  async function savePlan(room: AiRoomSettings): Promise<RoomWorkflowPlan> {
    // Returns the plan that it sent, so the caller learns which version the service accepted.
    const send = async (plan: RoomWorkflowPlan) => {
      await answer(
        backend!.rpc(SAVE_PLAN, {
          target_conversation_id: room.roomId,
          target_objective: room.task,
          target_autonomy: room.autonomy,
          target_plan: plan,
          target_compiled_from: 'room_description',
        }),
      )
      return plan
    }
    const plan = buildRoomBrainPlan(room)
    // The first handler answers only a refusal of tools, with a second, simpler attempt. The next
    // one covers both attempts: if the service has no such function, the full plan is returned and
    // kept on this computer alone. Any other error ends the save. For example, 'workflow contains
    // an unavailable tool' leads to a second request, and the plan without tools is what gets
    // kept.
    return send(plan)
      .catch((error: unknown) => {
        if (!TOOL_REFUSED.test((error as Error).message)) throw error
        return send(withoutTools(plan))
      })
      .catch((error: unknown) => {
        // one that is missing inside it is a fault, and no older service
        if (!isMissingFunction(error) || !(error as Error).message.includes(SAVE_PLAN)) throw error
        return plan
      })
  }

  async function saveRoom(room: AiRoomSettings): Promise<void> {
    // Taken before the first wait: if the account changes during the save, the local change must
    // not land in the other person's workspace.
    const me = asker()
    let kept = room
    if (backend) {
      // A room without agents has no plan saved in the service and keeps whatever `workflow` it
      // came with.
      const hasAgents = room.agentTemplateIds.length > 0
      // the plan needs both, neither needs the other
      await allEnded([room.projectId && joinProject(room, me), hasAgents && installAgents(room, me)])
      // Runs once the link and the agents are in place. A room without a project skips it; its
      // autonomy travels with the plan instead.
      if (room.projectId) await confirmAutonomy(room.roomId, room.autonomy)
      if (hasAgents) kept = { ...room, workflow: await savePlan(room) }
    }
    // A new room is not in the workspace yet, so this step tells only the service; the id reaches
    // the local copy with `keep` on the next line.
    if (room.videoGeneratorId) await setRoomVideoGeneratorId(room.roomId, room.videoGeneratorId)
    // Comes after the service's part, so a save that fails there does not replace the local copy
    // with settings that were never fully stored.
    await me.change((workspace) => keep(workspace, kept))
    overviews.forget(room.roomId)
  }

  async function getRoom(roomId: string): Promise<AiRoomSettings | undefined> {
    const own = (await asker().read()).rooms[roomId]
    // Only here can the answer be `undefined`. With a service an object is always returned, filled
    // with defaults if neither side knows the room.
    if (!backend) return own
    type LinkRow = {
      project_id: string
      task: string
      category: AiRoomSettings['category']
      autonomy_level: Autonomy
      created_at: string
    }
    // The four reads don't need each other, so they run together. Just the newest project link is
    // taken; the brain's row supplies the task and autonomy of a room that has no link.
    const [[link], [brain], agents, connectionTypes] = await Promise.all([
      answer<LinkRow[]>(
        backend
          .from('ai_project_rooms')
          .select('project_id,task,category,autonomy_level,created_at')
          .eq('conversation_id', roomId)
          .order('created_at', { ascending: false })
          .limit(1),
      ),
      answer<{ objective: string; autonomy_level: Autonomy }[]>(
        backend.from('ai_room_brains').select('objective,autonomy_level').eq('conversation_id', roomId),
      ),
      answer<{ template_id: string }[]>(
        backend.from('ai_room_agent_installations').select('template_id').eq('conversation_id', roomId),
      ),
      grantedTypes(roomId),
    ])
    // another computer may have made the room: its agents are those that work there
    const installed = agents.map((row) => row.template_id)
    // The local order is kept for agents still installed, and the others follow. With ['a', 'b']
    // here and 'c', 'b' installed, the result is ['b', 'c'].
    const order = own?.agentTemplateIds ?? []
    // Task and autonomy come from the link, then the brain, then the local copy. `projectId` comes
    // from the link alone, so a project remembered here cannot outlive its removal in the service.
    // The plan and the video generator are taken from the local copy.
    return {
      roomId,
      ...(link && { projectId: link.project_id }),
      task: link?.task ?? brain?.objective ?? own?.task ?? '',
      category: link?.category ?? own?.category ?? 'other',
      agentTemplateIds: [
        ...order.filter((id) => installed.includes(id)),
        ...installed.filter((id) => !order.includes(id)),
      ],
      connectionTypes,
      autonomy: link?.autonomy_level ?? brain?.autonomy_level ?? own?.autonomy ?? 'approval',
      ...(own?.workflow && { workflow: own.workflow }),
      videoGeneratorId: own?.videoGeneratorId ?? DEFAULT_VIDEO_GENERATOR_ID,
      createdAt: link?.created_at ?? own?.createdAt ?? timestamp(),
    }
  }

  async function setRoomVideoGeneratorId(roomId: string, id: string): Promise<void> {
    const me = asker()
    if (backend) {
      await answer(
        backend.rpc('set_ai_room_video_model', { target_conversation_id: roomId, target_model_id: id }),
      )
    }
    // A room this computer doesn't know is left out: an entry with nothing but a generator would
    // not be a valid room.
    await me.change(({ rooms }) => {
      if (rooms[roomId]) rooms[roomId].videoGeneratorId = id
    })
    overviews.forget(roomId)
  }

  return {
    saveRoom,
    getRoom,
    setRoomVideoGeneratorId,

    async getRoomVideoGeneratorId(roomId: string): Promise<string> {
      if (!backend)
        return (await asker().read()).rooms[roomId]?.videoGeneratorId ?? DEFAULT_VIDEO_GENERATOR_ID
      const [row] = await answer<{ video_model_id: string | null }[]>(
        backend.from('ai_rooms').select('video_model_id').eq('conversation_id', roomId),
      )
      // `||` and not `??`, so an empty text means the default just as null does.
      const id = row?.video_model_id || DEFAULT_VIDEO_GENERATOR_ID
      // A model this client doesn't know is an error. Falling back on the default would show a
      // choice that nobody made.
      if (!isVideoGeneratorId(id)) throw new Error('video_generator_unsupported_by_client')
      return id
    },

    async setRoomAutonomy(roomId: string, autonomy: Autonomy): Promise<void> {
      const me = asker()
      // Outside the `try`, so a refusal reaches the caller and nothing local changes.
      if (backend) await confirmAutonomy(roomId, autonomy)
      try {
        // The room and the agents installed in it change together; installations in projects or
        // other rooms keep their autonomy.
        await me.change(({ rooms, installations }) => {
          if (rooms[roomId]) rooms[roomId].autonomy = autonomy
          for (const entry of Object.values(installations)) {
            if (entry.targetType === 'room' && entry.targetId === roomId) entry.autonomy = autonomy
          }
        })
      } catch (error) {
        if (!backend) throw error // the service has it: that counts
      } finally {
        // In `finally`, because the service may already hold the new autonomy even when the local
        // change failed.
        overviews.forget(roomId)
      }
    },

    /** A model endpoint of somebody's own, when one of the room's agents works with it. */
    async getRoomCustomProviderConnectionId(roomId: string): Promise<string | undefined> {
      const { rooms, agentStrategies, drafts } = await asker().read()
      // Starts with the agents known here, and those installed in the service are added to them.
      // An unknown room gives an empty set.
      const agents = new Set(rooms[roomId]?.agentTemplateIds)
      const chosen = new Map<string, ModelStrategy>()
      if (backend) {
        // side by side: a request to the agents waits for them
        const [installed, preferences] = await Promise.all([
          answer<{ template_id: string }[]>(
            backend.from('ai_room_agent_installations').select('template_id').eq('conversation_id', roomId),
          ),
          answer<{ template_id: string; strategy: unknown }[]>(
            backend.from('ai_agent_model_preferences').select('template_id,strategy'),
          ),
        ])
        for (const row of installed) agents.add(row.template_id)
        for (const row of preferences) {
          // A stored strategy that can't be read is skipped, so the agent falls back on what this
          // computer has for it.
          const strategy = readModelStrategy(row.strategy)
          if (strategy) chosen.set(row.template_id, strategy)
        }
      }
      for (const id of agents) {
        // The service's preference goes first, then the local strategy, then the agent's draft. An
        // agent set to another mode in the service is therefore passed over even if its draft says
        // 'custom'. The first match in the order of the set wins.
        const strategy = chosen.get(id) ?? agentStrategies[id] ?? drafts[id]?.modelStrategy
        if (strategy?.mode === 'custom' && strategy.providerConnectionId) return strategy.providerConnectionId
      }
      return undefined
    },

    /** Its plan stays as it is: only the services change with the project. */
    async assignRoomToProject(roomId: string, projectId: string): Promise<AiRoomSettings> {
      const me = asker()
      const room = await getRoom(roomId)
      if (!room) throw new Error('AI room settings were not found')
      // The shared kinds are wanted whatever the plan says. The room's current list counts only
      // when no plan exists, because it reflects what the previous project had connected.
      const wanted = [...SHARED_CONNECTION_TYPES, ...((await plannedTypes(room)) ?? room.connectionTypes)]
      const connections = await needs.listProjectConnections(projectId)
      // Only what the new project has connected is carried over. If the plan needs a repository
      // and the project has none, the room moves without it.
      const connectionTypes = connections
        .filter(({ status, type }) => status === 'connected' && wanted.includes(type))
        .map(({ type }) => type)
      const moved = { ...room, projectId, connectionTypes }
      if (!backend) {
        await saveRoom(moved)
        return moved
      }
      // Not `saveRoom`: that would install the agents and save the plan again, while a move
      // changes just the link and the grants.
      await joinProject(moved, me)
      await me.change((workspace) => keep(workspace, moved))
      overviews.forget(roomId)
      return moved
    },

    /** What this computer keeps of it; the chat itself is deleted as any other. */
    async deleteRoom(roomId: string): Promise<void> {
      await asker().change((workspace) => {
        delete workspace.rooms[roomId]
        for (const project of workspace.projects) {
          project.roomIds = project.roomIds.filter((id) => id !== roomId)
        }
        for (const [key, { targetType, targetId }] of Object.entries(workspace.installations)) {
          if (targetType === 'room' && targetId === roomId) delete workspace.installations[key]
        }
        // Comes after the installations are removed, so the list of installed listings no longer
        // reflects them.
        refreshInstalledListingIds(workspace)
      })
      overviews.forget(roomId)
    },
  }
}

/** On this computer: the room as it is now, in its own project alone. */
function keep({ rooms, projects }: LocalAiWorkspace, room: AiRoomSettings) {
  const { roomId, projectId } = room
  rooms[roomId] = room
  // The room is taken out of each project and put back into its own, so it is never listed twice.
  // Saving 'r' in a project with ['r', 'a'] gives ['a', 'r']; a room without a project ends up in
  // none.
  for (const project of projects) {
    const others = project.roomIds.filter((id) => id !== roomId)
    project.roomIds = project.id === projectId ? [...others, roomId] : others
  }
}

/**
 * Builds a new plan and leaves the given one untouched, since `savePlan` may still return that.
 * The verifying step stays as it is. The others lose their tools and connections, and with them
 * the wait for a connection, which would have nothing left to end it; other waits remain.
 */
const withoutTools = (plan: RoomWorkflowPlan): RoomWorkflowPlan => ({
  ...plan,
  description:
    plan.description || 'Talvek Brain coordinates the selected specialists and verifies their reasoning.',
  steps: plan.steps.map((step) =>
    step.key === VERIFY_STEP
      ? step
      : {
          ...step,
          connectionTypes: [],
          toolKeys: [],
          risk: 'low',
          approval: 'inherit',
          waitingFor: step.waitingFor === 'connection' ? 'none' : step.waitingFor,
        },
  ),
})
