import type { BrainTaskSnapshot } from '../../../supabase/functions/_brain/rules/wire.ts'

// Requests to agents outlive the screen that began them, and the account may change at any moment.

type Binding = { messageId?: string; activityMessageId?: string; durableTaskId?: string }

/** What one account may do with its runs. Everything is refused once somebody else is signed in. */
export type AiRoomRunScope = ReturnType<AiRoomRuns['forActor']>

export class AiRoomRuns {
  private rooms = new Map<string, Set<AbortController>>()
  private watched = new Set<AbortController>()
  private actorId = ''
  /** New at every change of the account: a scope from before stays dead when the same person comes back. */
  private generation = {}
  private scopes = new Map<string, ReturnType<AiRoomRuns['makeScope']>>()
  private readonly bindings = new WeakMap<AbortController, Binding>()

  selectActor(id: string): void {
    if (id === this.actorId) return
    const running = [...this.watched, ...[...this.rooms.values()].flatMap((room) => [...room])]
    this.actorId = id
    this.generation = {}
    this.rooms = new Map()
    this.watched = new Set()
    this.scopes = new Map()
    // last: whatever this sets off finds nothing of the account before
    for (const run of running) run.abort()
  }

  forActor(id: string) {
    const known = this.scopes.get(id)
    if (known) return known
    const scope = this.makeScope(id)
    this.scopes.set(id, scope)
    return scope
  }

  register(room: string, run: AbortController): void {
    const runs = this.rooms.get(room) ?? new Set()
    this.rooms.set(room, runs.add(run))
  }

  release(room: string, run: AbortController): void {
    const runs = this.rooms.get(room)
    runs?.delete(run)
    if (!runs?.size) this.rooms.delete(room)
  }

  /** The service tells nothing of a room to whoever has left it: they would ask for ever. */
  stopOutside(rooms: ReadonlySet<string>): void {
    for (const [room, runs] of this.rooms) if (!rooms.has(room)) for (const run of runs) run.abort()
  }

  get = (room: string): AbortController | undefined => [...(this.rooms.get(room) ?? [])].at(-1)
  has = (room: string): boolean => this.rooms.has(room)

  private makeScope(id: string) {
    const { generation } = this
    const current = () => !!id && id === this.actorId && generation === this.generation
    const runsIn = (room: string) => (current() ? [...(this.rooms.get(room) ?? [])] : [])

    return {
      current,
      register: (room: string, run: AbortController): boolean => {
        if (current()) this.register(room, run)
        else run.abort()
        return current()
      },
      release: (room: string, run: AbortController): void => {
        if (current()) this.release(room, run)
      },
      /** Names the message that it is about, the one that shows it, and the task that it became. */
      bind: (room: string, run: AbortController, binding: Binding): void => {
        if (runsIn(room).includes(run)) this.bindings.set(run, { ...this.bindings.get(run), ...binding })
      },
      activity: (room: string, messageId: string) => {
        const controller = runsIn(room).find((run) => this.bindings.get(run)?.activityMessageId === messageId)
        if (!controller) return undefined
        const { messageId: aboutId, durableTaskId } = this.bindings.get(controller) ?? {}
        return { controller, aboutId, durableTaskId }
      },
      isAbout: (room: string, messageId: string): boolean =>
        runsIn(room).some((run) => this.bindings.get(run)?.messageId === messageId),
      ownsTask: (room: string, taskId: string): boolean =>
        runsIn(room).some((run) => !run.signal.aborted && this.bindings.get(run)?.durableTaskId === taskId),
      /** Stops with the account, without belonging to a room. */
      watch: (run: AbortController): (() => void) => {
        if (current()) this.watched.add(run)
        else run.abort()
        return () => this.watched.delete(run)
      },
      get: (room: string) => (current() ? this.get(room) : undefined),
      has: (room: string) => current() && this.has(room),
    }
  }
}

/** The one that the whole interface shares. */
export const activeAiRoomRuns = new AiRoomRuns()

const TASKS_IN_ROOM = 64
const ROOMS = 8
const snapshots = new WeakMap<AiRoomRunScope, Map<string, Map<string, BrainTaskSnapshot>>>()

/** So that a room shows its tasks at once when it is opened again. */
export function rememberBrainTaskSnapshot(
  room: string,
  snapshot: BrainTaskSnapshot,
  scope: AiRoomRunScope,
): void {
  const { version, taskId, revision } = snapshot.runtime
  if (
    !scope.current() ||
    !room ||
    version !== '3' ||
    !taskId ||
    !Number.isSafeInteger(revision) ||
    revision < 1
  )
    return
  const rooms = snapshots.get(scope) ?? new Map<string, Map<string, BrainTaskSnapshot>>()
  const tasks = rooms.get(room) ?? new Map<string, BrainTaskSnapshot>()
  if ((tasks.get(taskId)?.runtime.revision ?? 0) > revision) return
  snapshots.set(scope, rooms)
  putLast(tasks, taskId, snapshot, TASKS_IN_ROOM)
  putLast(rooms, room, tasks, ROOMS)
}

export const getCachedBrainTaskSnapshots = (room: string, scope: AiRoomRunScope): BrainTaskSnapshot[] =>
  scope.current() ? [...(snapshots.get(scope)?.get(room)?.values() ?? [])] : []

export function forgetBrainTaskSnapshot(room: string, taskId: string, scope: AiRoomRunScope): void {
  snapshots.get(scope)?.get(room)?.delete(taskId)
}

function putLast<Value>(map: Map<string, Value>, key: string, value: Value, most: number) {
  map.delete(key)
  map.set(key, value)
  for (const oldest of map.keys()) {
    if (map.size <= most) return
    map.delete(oldest)
  }
}
