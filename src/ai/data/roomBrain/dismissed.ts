import { storageKeys } from '../../../page/storage/keys.ts'
import type { TextStore } from '../../../service/surroundings.ts'

/** Cards of finished tasks that somebody has taken away, on this computer. */
export const createDismissedCards = ({ keyValue }: { keyValue: TextStore }) => ({
  async dismissedBrainTaskCards(userId: string, conversationId: string, taskIds: readonly string[]) {
    const marks = await Promise.all(
      taskIds.map((taskId) => keyValue.get(storageKeys.dismissedBrainTask(userId, conversationId, taskId))),
    )
    return taskIds.filter((_, at) => marks[at] === '1')
  },

  dismissBrainTaskCard: (userId: string, conversationId: string, taskId: string): Promise<void> =>
    keyValue.set(storageKeys.dismissedBrainTask(userId, conversationId, taskId), '1'),
})
