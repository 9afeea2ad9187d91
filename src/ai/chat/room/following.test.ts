import { expect, test } from 'vitest'
import type { AiRunResult, BrainTaskSnapshot } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { AiRoomRuns, getCachedBrainTaskSnapshots } from '../../brain/runs.ts'
import { AiRoomViewScope } from '../../brain/view.ts'
import type { RoomPlace } from '../place.ts'
import { createTaskBoard } from '../tasks/board.ts'
import { createTaskFollowing } from './following.ts'

const task = (taskId: string) =>
  ({
    agents: [],
    finalAnswer: 'Тайна',
    runtime: { version: '3', taskId, revision: 3, planVersion: 1, status: 'completed' },
  }) as unknown as BrainTaskSnapshot

test.each([
  ['all tasks that there are', null, ['listed', 'begun meanwhile']],
  ['the newest tasks', '20', ['old', 'listed', 'begun meanwhile']],
])('a list of %s leaves of those on the screen what may still be there', async (_, nextTaskCursor, left) => {
  const runs = new AiRoomRuns()
  runs.selectActor('anna')
  const scope = runs.forActor('anna')
  const view = new AiRoomViewScope()
  const token = view.select('room', 'anna')
  const board = createTaskBoard({ roomId: 'room', scope, view, token })
  for (const id of ['old', 'listed']) board.apply(task(id))

  const answer = Promise.withResolvers<AiRunResult>()
  const following = createTaskFollowing({
    place: { roomId: 'room', scope, locale: () => 'ru' } as RoomPlace,
    board,
    operations: {
      listDurableRoomTasks: () => answer.promise,
      readDurableBrainTask: async () => ({ agents: [], finalAnswer: '' }),
    },
    appState: { isActive: () => true, observe: () => () => {} },
  })
  const hide = following.show()
  board.apply(task('begun meanwhile'))
  answer.resolve({ agents: [], finalAnswer: '', taskSnapshots: [task('listed')], nextTaskCursor })
  await expect.poll(() => following.store.getState().cursor).toBe(nextTaskCursor)
  const ids = (snapshots: readonly BrainTaskSnapshot[]) => snapshots.map(({ runtime }) => runtime.taskId)
  await expect.poll(() => ids(board.store.getState().snapshots)).toEqual(left)
  hide()
  expect(ids(getCachedBrainTaskSnapshots('room', scope)).toSorted()).toEqual(left.toSorted())
})
