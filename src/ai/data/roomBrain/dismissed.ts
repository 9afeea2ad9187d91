/*
 * Stores a mark for a task's card under a key made of person, room and task, and later picks out
 * of a list of task ids those that carry the mark.
 */
import type { TextStore } from '../../../service/surroundings.ts'
import { dismissedBrainTask } from './keys.ts'

/** Cards of finished tasks that somebody has taken away, on this computer. */
export const createDismissedCards = ({ keyValue }: { keyValue: TextStore }) => ({
  async dismissedBrainTaskCards(userId: string, conversationId: string, taskIds: readonly string[]) {
    const marks = await Promise.all(
      taskIds.map((taskId) => keyValue.get(dismissedBrainTask(userId, conversationId, taskId))),
    )
    // Promise.all keeps the order of taskIds, so the mark at a position belongs to the id there.
    return taskIds.filter((_, at) => marks[at] === '1')
  },

  dismissBrainTaskCard: (userId: string, conversationId: string, taskId: string): Promise<void> =>
    keyValue.set(dismissedBrainTask(userId, conversationId, taskId), '1'),
})
