/*
 * Gathers a room's agreed plan, its project and the project's connections into one value.
 */
import type { AiPlatformRepository, AiProject, ProjectConnection, RoomWorkflow } from '../../data/index.ts'
import { agreedPlan } from '../plan.ts'

/** A room's plan, and what it has to work with. */
export type Automation = {
  workflow: RoomWorkflow | undefined
  project: AiProject | undefined
  connections: readonly ProjectConnection[]
}

export async function readAutomation(platform: AiPlatformRepository, roomId: string): Promise<Automation> {
  const [brain, { project }] = await Promise.all([
    platform.getRoomBrainOverview(roomId),
    platform.getRoomOverview(roomId, true),
  ])
  // Needs the project's id, so it can't join the two parallel reads above. A room without a
  // project has no connections; a failed read rejects the whole.
  const connections = project ? await platform.listProjectConnections(project.id) : []
  return { workflow: agreedPlan(brain), project, connections }
}
