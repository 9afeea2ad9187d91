// How the tasks of an open room stand, asked again and again: others work there, too, and so do schedules.
import { createStore } from 'zustand/vanilla'
import type { BrainRuntime, BrainTaskSnapshot } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { AppState } from '../../../service/surroundings.ts'
import { isWorking } from '../../../../supabase/functions/_brain/rules/statuses.ts'
import { isTerminalBrainTask } from '../../brain/tasks/cards.ts'
import type { TaskOperations } from '../../brain/tasks/operations.ts'
import type { RoomPlace } from '../place.ts'
import type { TaskBoard } from '../tasks/board.ts'

const EVERY_MS = 5_000
const CLOSELY_MS = 1_000
/** While nothing is under way in a room in which nothing happens. */
const QUIETLY_EVERY_MS = 30_000
/** What comes of a message takes a moment. */
const AFTER_CHANGE_MS = 15_000
/** Open tasks beyond the newest ones are asked about in turn. */
const AT_ONCE = 4

type State = {
  /** What others' tasks are at. */
  members: readonly BrainRuntime[]
  /** Leads to earlier tasks. */
  cursor: string | null
  isLoadingMore: boolean
}

export function createTaskFollowing({
  place,
  board,
  operations,
  appState,
}: {
  place: RoomPlace
  board: TaskBoard
  operations: Pick<TaskOperations, 'listDurableRoomTasks' | 'readDurableBrainTask'>
  appState: Pick<AppState, 'isActive' | 'observe'>
}) {
  const store = createStore<State>(() => ({ members: [], cursor: null, isLoadingMore: false }))
  let hasEarlier = false
  let turn = 0
  /** When a look last told something. */
  let lookedAt = -QUIETLY_EVERY_MS
  let changedAt = 0

  const isQuiet = () =>
    performance.now() - changedAt > AFTER_CHANGE_MS &&
    !store.getState().members.length &&
    board.store.getState().snapshots.every(isTerminalBrainTask)

  const about = (signal?: AbortSignal) => ({
    conversationId: place.roomId,
    locale: place.locale(),
    ...(signal && { signal }),
  })

  /** What says the same as before redraws nothing. */
  function apply(snapshot: BrainTaskSnapshot) {
    const known = board.latest(snapshot.runtime.taskId)
    if (JSON.stringify(known) !== JSON.stringify(snapshot)) board.apply(snapshot)
  }

  async function readOthers(known: readonly BrainTaskSnapshot[], signal: AbortSignal) {
    const ids = new Set(known.map(({ runtime }) => runtime.taskId))
    const open = board.store
      .getState()
      .snapshots.filter((one) => !isTerminalBrainTask(one) && !ids.has(one.runtime.taskId))
    const chosen = Array.from(
      { length: Math.min(AT_ONCE, open.length) },
      (_, nth) => open[(turn + nth) % open.length],
    )
    turn += chosen.length
    await read(chosen, signal)
  }

  const read = (tasks: readonly BrainTaskSnapshot[], signal: AbortSignal) =>
    Promise.all(
      tasks.map(async ({ runtime }) => {
        const reply = await operations.readDurableBrainTask({ ...about(signal), taskId: runtime.taskId })
        if (!signal.aborted) board.apply(reply)
      }),
    )

  /** Those that go on after a word to them: no request of this page follows them to their end. */
  async function readRunning(signal: AbortSignal) {
    const running = board.store
      .getState()
      .snapshots.filter(
        ({ runtime: { status, taskId } }) =>
          status !== 'waiting_retry' && isWorking(status) && !place.scope.ownsTask(place.roomId, taskId),
      )
    await read(running.slice(0, AT_ONCE), signal)
  }

  async function ask(signal: AbortSignal) {
    const before = board.store.getState().snapshots.map(({ runtime }) => runtime.taskId)
    const {
      taskSnapshots = [],
      memberActivity = [],
      nextTaskCursor = null,
    } = await operations.listDurableRoomTasks(about(signal))
    if (signal.aborted) return
    taskSnapshots.forEach(apply)
    if (!nextTaskCursor) {
      // these are all that there are
      const listed = new Set(taskSnapshots.map(({ runtime }) => runtime.taskId))
      before.filter((id) => !listed.has(id)).forEach(board.forget)
    }
    const { members, cursor } = store.getState()
    store.setState({
      members: JSON.stringify(members) === JSON.stringify(memberActivity) ? members : memberActivity,
      cursor: hasEarlier ? cursor : nextTaskCursor,
    })
    lookedAt = performance.now()
    await readOthers(taskSnapshots, signal)
  }

  return {
    store,

    async loadMore() {
      const { cursor, isLoadingMore } = store.getState()
      if (!cursor || isLoadingMore) return
      store.setState({ isLoadingMore: true })
      try {
        const { taskSnapshots = [], nextTaskCursor = null } = await operations.listDurableRoomTasks({
          ...about(),
          cursor,
        })
        hasEarlier = true
        for (const snapshot of taskSnapshots) board.apply(snapshot)
        store.setState({ cursor: nextTaskCursor })
      } finally {
        store.setState({ isLoadingMore: false })
      }
    },

    /** Something has happened in the room: its tasks may be next. */
    changed: () => void (changedAt = performance.now()),

    /** While the room is on the screen. */
    show(): () => void {
      const run = new AbortController()
      const forget = place.scope.watch(run)
      const oneByOne = (work: (signal: AbortSignal) => Promise<void>) => {
        let working: Promise<void> | undefined
        return () => {
          if (!appState.isActive()) return
          working ??= work(run.signal)
            .catch(() => {}) // the next look is near
            .finally(() => (working = undefined))
        }
      }
      const look = oneByOne(ask)
      look()
      const timers = [
        setInterval(() => {
          if (!isQuiet() || performance.now() - lookedAt >= QUIETLY_EVERY_MS) look()
        }, EVERY_MS),
        setInterval(oneByOne(readRunning), CLOSELY_MS),
      ]
      const stopWatching = appState.observe((change) => change === 'active' && look())
      return () => {
        timers.forEach(clearInterval)
        stopWatching()
        run.abort()
        forget()
        store.setState({ members: [] })
      }
    },
  }
}
