/*
 * Checks that a delivery which fails after the room was left is not repeated in the background,
 * but is taken up when the room is shown again. The board and the run scope are real, while the
 * delivery is a mock that fails once and then succeeds.
 */
import { expect, test, vi } from 'vitest'
import type { BrainTaskSnapshot } from '../../../../supabase/functions/_brain/rules/wire.ts'
import { AiRoomRuns } from '../../brain/runs.ts'
import { AiRoomViewScope } from '../../brain/view.ts'
import type { RoomPlace } from '../place.ts'
import { createTaskBoard } from '../tasks/board.ts'
import { createAnswers } from './answers.ts'

test('an answer that failed to reach the chat while nobody looked is tried again at the next visit', async () => {
  vi.useFakeTimers()
  const runs = new AiRoomRuns()
  runs.selectActor('anna')
  const scope = runs.forActor('anna')
  const view = new AiRoomViewScope()
  const token = view.select('room', 'anna')
  const board = createTaskBoard({ roomId: 'room', scope, view, token })
  board.apply({
    agents: [],
    finalAnswer: 'Fine.',
    textDelivery: 'pending',
    runtime: { version: '3', taskId: 'task', revision: 1, planVersion: 1, status: 'completed' },
  } as unknown as BrainTaskSnapshot)

  let isShown = true
  const place = { roomId: 'room', scope, current: () => isShown } as RoomPlace
  const first = Promise.withResolvers<'delivered'>()
  const deliver = vi.fn().mockReturnValueOnce(first.promise).mockResolvedValue('delivered')
  const answers = createAnswers({ place, board, deliver, readDatabase: vi.fn() })
  const hide = answers.show()
  isShown = false
  hide()
  first.reject(new Error('offline'))
  // Well past the five seconds after which a failure is retried: that retry ends early because the
  // room isn't current.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(deliver).toHaveBeenCalledOnce()

  isShown = true
  answers.show()
  // No time has to pass: showing the room tries at once, and this lets the promises settle.
  await vi.advanceTimersByTimeAsync(0)
  expect(answers.store.getState().states.get('task')).toBe('done')
  vi.useRealTimers()
})
