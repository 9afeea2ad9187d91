/*
 * Asks the service's planner for a room setup and accepts it only after checking it against the
 * agents and connection kinds known here. The agents are returned along with the plan, so a caller
 * can look up the ids it names.
 */
import type { RoomSetupPlan } from '../../../../supabase/functions/_brain/rules/forms.ts'
import {
  ROOM_SETUP_VERSION,
  validateRoomSetup,
} from '../../../../supabase/functions/_brain/rules/roomSetup.ts'
import { statusOf } from '../../../service/errors.ts'
import type { Agents } from '../agents/index.ts'
import { CONNECTION_CATALOG } from '../catalogue/index.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { AgentTemplate } from '../records/index.ts'

export type PlannedRoom = RoomSetupPlan & { agents: AgentTemplate[] }

/** A team and a plan for a task in somebody's own words, as the service's planner proposes them. */
export const createRoomPlanning = ({ backend, listRoomAgents }: AiDataFoundation & Agents) => ({
  async planRoomSetup(task: string, categoryHint: string): Promise<PlannedRoom> {
    const unavailable = () => new Error('room_planner_unavailable')
    // Planning has no local substitute: without a service it fails at once.
    if (!backend) throw unavailable()
    const body = { task, categoryHint, setupVersion: ROOM_SETUP_VERSION }
    const [agents, { data, error }] = await Promise.all([
      listRoomAgents(),
      backend.functions.invoke<unknown>('ai-room-plan', { body }),
    ])
    // Only a 401 is told apart, so the caller can ask for a sign-in; other failures look the same.
    if (error) throw statusOf(error) === 401 ? new Error('room_planner_auth_required') : unavailable()
    const plan = validateRoomSetup(
      data,
      new Set(agents.map(({ id }) => id)),
      new Set(CONNECTION_CATALOG.map(({ type }) => type)),
    )
    // An answer that fails validation counts as no planner at all.
    if (!plan) throw unavailable()
    return { ...plan, agents }
  },
})
