import { expect, test, vi } from 'vitest'
import type { AiRunResult, BrainTaskSnapshot } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { AiRoomRuns, getCachedBrainTaskSnapshots } from '../../brain/runs.ts'
import { AiRoomViewScope } from '../../brain/view.ts'
import type { RoomPlace } from '../place.ts'
import { createTaskBoard } from '../tasks/board.ts'
import { createTaskFollowing } from './following.ts'

const task = (taskId: string, status = 'completed') =>
  ({
    agents: [],
    finalAnswer: 'Тайна',
    runtime: { version: '3', taskId, revision: 3, planVersion: 1, status },
  }) as unknown as BrainTaskSnapshot

/**
 * The app counts as active throughout, so no look is skipped.
 */
function openRoom(listDurableRoomTasks: () => Promise<AiRunResult>) {
  const runs = new AiRoomRuns()
  runs.selectActor('anna')
  const scope = runs.forActor('anna')
  const view = new AiRoomViewScope()
  const board = createTaskBoard({ roomId: 'room', scope, view, token: view.select('room', 'anna') })
  const following = createTaskFollowing({
    place: { roomId: 'room', scope, locale: () => 'ru' } as RoomPlace,
    board,
    operations: {
      listDurableRoomTasks,
      readDurableBrainTask: async () => ({ agents: [], finalAnswer: '' }),
    },
    appState: { isActive: () => true, observe: () => () => {} },
  })
  return { scope, board, following }
}

// Without a cursor the list is complete, and "old" must go. With one, "old" may stand on a later
// page and stays.
test.each([
  ['all tasks that there are', null, ['listed', 'begun meanwhile']],
  ['the newest tasks', '20', ['old', 'listed', 'begun meanwhile']],
])('a list of %s leaves of those on the screen what may still be there', async (_, nextTaskCursor, left) => {
  const answer = Promise.withResolvers<AiRunResult>()
  const { scope, board, following } = openRoom(() => answer.promise)
  for (const id of ['old', 'listed']) board.apply(task(id))
  const hide = following.show()
  // Comes after the question was sent, so its absence from the answer proves nothing, and it stays
  // in both cases.
  board.apply(task('begun meanwhile'))
  answer.resolve({ agents: [], finalAnswer: '', taskSnapshots: [task('listed')], nextTaskCursor })
  // The cursor starts as null, so in the first case this passes at once; the next poll does the
  // real waiting.
  await expect.poll(() => following.store.getState().cursor).toBe(nextTaskCursor)
  const ids = (snapshots: readonly BrainTaskSnapshot[]) => snapshots.map(({ runtime }) => runtime.taskId)
  await expect.poll(() => ids(board.store.getState().snapshots)).toEqual(left)
  hide()
  expect(ids(getCachedBrainTaskSnapshots('room', scope)).toSorted()).toEqual(left.toSorted())
})

test('tasks are asked about every five seconds while something goes on, and seldom in a quiet room', async () => {
  vi.useFakeTimers()
  let asked = 0
  let there: Partial<AiRunResult> = {}
  const { following } = openRoom(async () => {
    asked += 1
    return { agents: [], finalAnswer: '', ...there }
  })
  const inAMinute = async () => {
    // Outlasts the 15 seconds of closer watching that follow a change.
    await vi.advanceTimersByTimeAsync(30_000) // what was before has had its time
    const before = asked
    await vi.advanceTimersByTimeAsync(60_000)
    return asked - before
  }
  const hide = following.show()
  try {
    // A quiet room is asked every 30 seconds, which makes 2 in a minute; a busy one every 5, which
    // makes 12.
    for (const [now, times] of [
      [{}, 2],
      [{ memberActivity: [task('of somebody else', 'running').runtime] }, 12],
      [{}, 2],
      [{ taskSnapshots: [task('one’s own', 'waiting_input')] }, 12],
    ] as const) {
      there = now as Partial<AiRunResult>
      // Without this, a quiet room could take up to 30 seconds to notice the new answer.
      following.changed()
      expect(await inAMinute()).toBe(times)
    }
  } finally {
    // Also after a failed check, so that no interval outlives the test.
    hide()
    vi.useRealTimers()
  }
})
