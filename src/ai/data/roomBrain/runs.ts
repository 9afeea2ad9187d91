/*
 * Reads from the service which runs a room's workflow has had without being started by hand, and
 * which workflow is active now. Both methods hand on the rows with their column names unchanged,
 * and without a backend they answer with an empty list or undefined instead of failing.
 */
import { answer } from '../../../service/requests.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { RoomWorkflowRun } from '../records/index.ts'

export type ActiveWorkflow = {
  id: string
  title: string
  trigger_definition: Record<string, unknown>
  activated_at: string | null
  created_at: string
}

/** What a room has done by itself, as the service's rows have it. */
export const createWorkflowRuns = ({ backend }: AiDataFoundation) => ({
  async listRoomWorkflowRunProjections(roomId: string, since: string): Promise<RoomWorkflowRun[]> {
    if (!backend) return []
    // Runs with another trigger type are filtered out. `since` itself is included, and when more
    // than 100 runs match, the oldest are the ones missing.
    return answer(
      backend
        .from('ai_room_workflow_runs')
        .select(
          'id,workflow_id,status,safe_result,current_step_key,started_at,finished_at,created_at,updated_at',
        )
        .eq('conversation_id', roomId)
        .in('trigger_type', ['schedule', 'event'])
        .gte('created_at', since)
        .order('created_at', { ascending: false })
        .limit(100),
    )
  },

  async getActiveRoomWorkflowStatus(roomId: string): Promise<ActiveWorkflow | undefined> {
    if (!backend) return undefined
    // Several versions may be active; the highest is taken. With none, the destructured row is
    // undefined, which is what callers get.
    const [row] = await answer<ActiveWorkflow[]>(
      backend
        .from('ai_room_workflows')
        .select('id,title,trigger_definition,activated_at,created_at')
        .eq('conversation_id', roomId)
        .eq('status', 'active')
        .order('version', { ascending: false })
        .limit(1),
    )
    return row
  },
})
