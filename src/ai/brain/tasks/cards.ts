import { isOver, isWorking } from '../../../../supabase/functions/_brain/rules/statuses.ts'
import type { AiRunResult, BrainTaskSnapshot } from '../../../../supabase/functions/_brain/rules/wire.ts'

export type ImageDeliveryStatus = 'checking' | 'delivering' | 'delivered' | 'retrying' | 'unavailable'

const UNDELIVERED: readonly (ImageDeliveryStatus | undefined)[] = ['unavailable', 'retrying', 'delivering']

export const isTerminalBrainTask = ({ runtime }: Pick<BrainTaskSnapshot, 'runtime'>) => isOver(runtime.status)

/** The answer of a task that goes on reaches the room by itself, once it is there. */
export const shouldPostBrainAnswer = ({ runtime }: AiRunResult) =>
  runtime?.version !== '3' || isTerminalBrainTask({ runtime })

/** Whether the room shows the task's card. `automated`: a status message of the room tells of it already. */
export function showBrainTaskCard(
  snapshot: BrainTaskSnapshot,
  history: boolean,
  imageDelivery?: ImageDeliveryStatus,
  automated = false,
): boolean {
  const { runtime, review, inputRequest, inputRequests, roomMediaRequests } = snapshot
  const images = UNDELIVERED.includes(imageDelivery)
  const asks = !!(review || inputRequest || inputRequests?.length || roomMediaRequests?.length)
  const isSilent = automated && isWorking(runtime.status) && !asks && !images
  const matters = automated && ['partial', 'failed', 'uncertain'].includes(runtime.status)
  return history || (!isSilent && (!isTerminalBrainTask(snapshot) || images || matters))
}

/** Stops the task when it isn't over, and remembers that this person doesn't want to see it any more. */
export async function dismissBrainTaskCard({
  snapshot,
  cancel,
  persist,
}: {
  snapshot: BrainTaskSnapshot
  cancel: () => Promise<AiRunResult>
  persist: (taskId: string) => Promise<void>
}): Promise<void> {
  const { taskId } = snapshot.runtime
  if (!taskId) return
  if (!isTerminalBrainTask(snapshot)) {
    const { runtime } = await cancel()
    if (runtime?.taskId !== taskId || !isTerminalBrainTask({ runtime })) {
      throw new Error('brain_card_cancel_unconfirmed')
    }
  }
  await persist(taskId)
}
