import type { AiDataFoundation } from '../foundation/index.ts'
import type { Market } from '../market/index.ts'
import type { ProjectData } from '../projects/index.ts'
import type { AiRoomOverview } from '../records/index.ts'
import type { Rooms } from './index.ts'

/** All that the screens of one room show of it, loaded once for all of them. */
export function createRoomOverview(
  { asker, overviews }: AiDataFoundation,
  { getRoom, getRoomVideoGeneratorId }: Rooms,
  { getProjectSummary }: ProjectData,
  { listAgentsInRoom }: Market,
) {
  async function load(roomId: string): Promise<AiRoomOverview> {
    const [workspace, installed, videoGeneratorId] = await Promise.all([
      getRoom(roomId),
      listAgentsInRoom(roomId),
      getRoomVideoGeneratorId(roomId),
    ])
    const project = workspace?.projectId ? await getProjectSummary(workspace.projectId) : undefined
    return { ...(workspace && { workspace }), ...(project && { project }), installed, videoGeneratorId }
  }

  return {
    /** What was loaded last, however old; nothing for nobody. */
    peekRoomOverview: (roomId: string, userId: string | undefined) =>
      userId ? overviews.peek(userId === 'local' ? null : userId, roomId) : undefined,
    getRoomOverview: (roomId: string, force = false) =>
      overviews.get(asker().id, roomId, () => load(roomId), force),
  }
}
