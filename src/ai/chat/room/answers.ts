// Finished answers go into the chat: by whichever page is there, once, and again and again until they stand in it.
import { createStore } from 'zustand/vanilla'
import type {
  BrainTaskSnapshot,
  DatabaseInspectionDraft,
} from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { BrainDeliver } from '../../brain/deliveries/deliver.ts'
import { brainTextResult } from '../../brain/deliveries/results.ts'
import type { RoomPlace } from '../place.ts'
import type { TaskBoard } from '../tasks/board.ts'

const AGAIN_MS = 5_000

export type AnswerState = 'pending' | 'failed' | 'done'
export type Answers = ReturnType<typeof createAnswers>

export function createAnswers({
  place,
  board,
  deliver,
  readDatabase,
}: {
  place: RoomPlace
  board: TaskBoard
  deliver: BrainDeliver['deliverBrainText']
  /** Brings an answer that stands in a connected database. */
  readDatabase: (taskId: string, draft: DatabaseInspectionDraft) => Promise<void>
}) {
  /** By task. One that failed is tried again soon. */
  const store = createStore<{ states: ReadonlyMap<string, AnswerState> }>(() => ({ states: new Map() }))
  const stateOf = (taskId: string) => store.getState().states.get(taskId)
  const set = (taskId: string, state: AnswerState) =>
    store.setState(({ states }) => ({ states: new Map(states).set(taskId, state) }))
  const underWay = new Set<string>()
  const timers = new Map<string, ReturnType<typeof setTimeout>>()

  /** `isNews`: the service has just said that it is missing in the chat. */
  async function attempt(snapshot: BrainTaskSnapshot, isNews = false) {
    const result = brainTextResult(snapshot)
    const { databaseAction } = snapshot
    const { taskId } = snapshot.runtime
    const bring = result
      ? () => deliver(place.roomId, result, isNews && snapshot.textDelivery === 'pending')
      : databaseAction && (() => readDatabase(taskId, databaseAction))
    if (!bring || underWay.has(taskId) || stateOf(taskId) === 'done' || !place.current()) return
    if (snapshot.textDelivery === 'delivered') return set(taskId, 'done')
    clearTimeout(timers.get(taskId))
    timers.delete(taskId)
    underWay.add(taskId)
    if (!stateOf(taskId)) set(taskId, 'pending')
    try {
      await bring()
      set(taskId, 'done')
    } catch {
      if (!place.scope.current()) return
      set(taskId, 'failed')
      timers.set(
        taskId,
        setTimeout(() => {
          timers.delete(taskId) // the room may have left the screen: then its next visit tries again
          retry(taskId)
        }, AGAIN_MS),
      )
    } finally {
      underWay.delete(taskId)
    }
  }

  function retry(taskId: string) {
    const snapshot = board.latest(taskId)
    if (snapshot) void attempt(snapshot)
  }

  function look(known?: readonly BrainTaskSnapshot[]) {
    for (const snapshot of board.store.getState().snapshots)
      if (!timers.has(snapshot.runtime.taskId)) void attempt(snapshot, known && !known.includes(snapshot))
  }

  return {
    store,
    retry,
    /** While the room is on the screen. */
    show(): () => void {
      look()
      const stopListening = board.store.subscribe((_, before) => look(before.snapshots))
      return () => {
        stopListening()
        for (const timer of timers.values()) clearTimeout(timer)
        timers.clear()
      }
    },
  }
}
