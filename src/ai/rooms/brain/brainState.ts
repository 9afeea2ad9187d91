// What a room's Brain works from, as one person sees it: read anew whenever it changes, never older than what they did.
import { createStore } from 'zustand/vanilla'
import type {
  AiPlatformRepository,
  ModelStrategy,
  RoomBrainOverview,
  RoomMemoryReceipt,
} from '../../data/index.ts'
import { createMemoryControls, type MemoryFailure } from './memoryControls.ts'

/**
 * 'load' is for a failed reading, the rest for a failed change.
 */
export type BrainFailure = MemoryFailure | 'load'

/**
 * An overview that is absent has never been read; one that is there stays through later loading
 * and failures.
 */
type State = {
  overview?: RoomBrainOverview
  model?: ModelStrategy
  loading: boolean
  busyMemoryId?: string | undefined
}

type Needs = {
  roomId: string
  userId: string
  platform: Pick<
    AiPlatformRepository,
    'getRoomBrainOverview' | 'getRoomBrainModelStrategy' | 'subscribeToRoomBrain' | 'setRoomMemoryStatus'
  >
  tellOfFailure: (failure: BrainFailure) => void
  newId?: () => string
}

export function createBrainState({
  roomId,
  userId,
  platform,
  tellOfFailure,
  newId = () => crypto.randomUUID(),
}: Needs) {
  const store = createStore<State>(() => ({ loading: true }))
  /** Rises with each question and each change: answers to older questions may be out of date. */
  let reading = 0
  // Between hiding and the next showing, refresh does nothing.
  let isShown = false

  async function refresh() {
    if (!isShown) return
    const mine = ++reading
    store.setState({ loading: true })
    // Takes an answer only if no newer read or change has come since, and returns whether it did.
    // If reads 2 and 3 are under way, the answer to 2 changes nothing, not even `loading`, which 3
    // will end.
    const settle = (found: Partial<State>) => {
      if (mine === reading) store.setState({ ...found, loading: false })
      return mine === reading
    }
    try {
      // Both are needed: if either fails, neither is shown and the earlier values stay.
      const [overview, model] = await Promise.all([
        platform.getRoomBrainOverview(roomId),
        platform.getRoomBrainModelStrategy(roomId),
      ])
      settle({ overview, model })
    } catch {
      if (settle({}) && store.getState().overview) tellOfFailure('load') // else the screen says so itself
    }
  }

  // Puts a confirmed change into the list without waiting for a read. A receipt with version 4
  // changes an entry at 3 or 4 but leaves one at 5 alone; an entry without a version counts as 0.
  // Forgetting also empties the content right away.
  function apply({ memoryId, version, status, updatedAt }: RoomMemoryReceipt) {
    store.setState(({ overview }) =>
      overview
        ? {
            overview: {
              ...overview,
              memories: overview.memories.map((memory) =>
                memory.id === memoryId && (memory.version ?? 0) <= version
                  ? {
                      ...memory,
                      version,
                      status,
                      updatedAt,
                      ...(status === 'forgotten' && { safeMemory: {} }),
                    }
                  : memory,
              ),
            },
          }
        : {},
    )
    // Besides fetching the list anew, this raises `reading`, so a read begun before the change
    // cannot undo it.
    void refresh()
  }

  // Made anew for each showing, so an answer to a command from an earlier showing cannot reach the
  // present one.
  const controls = () => {
    let isOver = false
    const update = createMemoryControls({
      conversationId: roomId,
      current: () => !isOver,
      newId,
      busy: (busyMemoryId) => store.setState({ busyMemoryId }),
      send: (command) => platform.setRoomMemoryStatus(userId, command),
      applied: apply,
      // Both of these mean the list shown is behind the service, so it is read again.
      failed(failure) {
        tellOfFailure(failure)
        if (failure === 'stale' || failure === 'forgotten') void refresh()
      },
    })
    return { update, end: () => void (isOver = true) }
  }
  let shown = controls()

  return {
    store,
    refresh,
    // Looks `shown` up at each call, since show() replaces it; handing out `shown.update` itself
    // would tie callers to the first controls.
    updateMemory: (...change: Parameters<typeof shown.update>) => shown.update(...change),

    /** The screen is to be seen; the answer hides it again, and with it all that is still to come. */
    show(): () => void {
      // Has to come before refresh(), which returns at once while this is false.
      isShown = true
      shown = controls()
      void refresh()
      const stop = platform.subscribeToRoomBrain(roomId, () => void refresh())
      return () => {
        isShown = false
        // Makes any read still under way an old one, so its answer is ignored.
        reading += 1
        shown.end()
        // The ended controls no longer call busy(), so the mark would otherwise stay on the entry.
        store.setState({ busyMemoryId: undefined })
        stop()
      }
    },
  }
}
