/*
 * Checks the rules that keep one account's runs, cached tasks and views apart from another's. The
 * second test goes through createBrain and so works on the shared runs; the others make their own
 * objects.
 */
import { expect, test } from 'vitest'
import { createStore } from 'zustand/vanilla'
import { createBrain } from './index.ts'
import { AiRoomRuns, getCachedBrainTaskSnapshots, rememberBrainTaskSnapshot } from './runs.ts'
import { AiRoomViewScope } from './view.ts'

test('whoever signs in stops all that ran for the person before, who finds nothing of it on coming back', () => {
  const runs = new AiRoomRuns()
  runs.selectActor('anna')
  const scope = runs.forActor('anna')
  const [inRoom, watched, late] = [new AbortController(), new AbortController(), new AbortController()]
  scope.register('room', inRoom)
  scope.bind('room', inRoom, { activityMessageId: 'message' })
  // A second bind adds to the first: the lookup below finds the run by its message and gets the
  // task as well.
  scope.bind('room', inRoom, { durableTaskId: 'task' })
  scope.watch(watched)
  // Choosing the same account again must change nothing.
  runs.selectActor('anna')
  expect(scope.activity('room', 'message')).toEqual({ controller: inRoom, durableTaskId: 'task' })
  // Abort listeners run at once, inside selectActor, so this proves that the rooms were emptied
  // before the runs were stopped.
  inRoom.signal.addEventListener('abort', () => expect(runs.has('room')).toBe(false))

  runs.selectActor('')
  runs.selectActor('anna')
  expect([inRoom, watched].map(({ signal }) => signal.aborted)).toEqual([true, true])
  // The name matches again, but the scope belongs to an earlier sign-in: it refuses the run and
  // aborts it.
  expect(scope.register('room', late)).toBe(false)
  expect(late.signal.aborted).toBe(true)
  expect(runs.forActor('anna')).not.toBe(scope)
})

test('what agents do in a room is followed no longer once its person has left it', () => {
  const rooms = (...ids: string[]) => ids.map((id) => ({ id }))
  const store = createStore<object>(() => ({ actorId: 'anna', conversations: rooms('left', 'kept') }))
  // Creating the brain signs in 'anna' from the store, which is why the scopes below are current.
  const { runs } = createBrain({ client: {} as never, messenger: { store } as never })
  const followed = ['left', 'kept'].map((room) => {
    const run = new AbortController()
    runs.forActor('anna').register(room, run)
    return run.signal
  })
  store.setState({ conversations: rooms('kept', 'new') })
  expect(followed.map(({ aborted }) => aborted)).toEqual([true, false])
  // Leaves the shared runs signed out for whatever uses them next.
  runs.selectActor('')
})

test('the last tasks of the last rooms are known, each as it stood last', () => {
  const runs = new AiRoomRuns()
  runs.selectActor('anna')
  const scope = runs.forActor('anna')
  const remember = (room: string, taskId: string, revision: number) =>
    rememberBrainTaskSnapshot(room, { runtime: { version: '3', taskId, revision } } as never, scope)
  const known = (room: string) =>
    getCachedBrainTaskSnapshots(room, scope).map(({ runtime }) => `${runtime.taskId}:${runtime.revision}`)
  // t0 to t64 are 65 tasks for 64 places, so t0 drops out. The older revision of t1 is then
  // ignored and doesn't move it either: it stays first, at revision 2.
  for (let at = 0; at < 65; at++) remember('a', `t${at}`, 2)
  remember('a', 't1', 1)
  expect(known('a')).toHaveLength(64)
  expect(known('a').at(0)).toBe('t1:2')
  // Eight more rooms make nine for eight places, and 'a' was written to longest ago.
  for (const room of 'bcdefghi') remember(room, 't', 1)
  expect(known('a')).toEqual([])
})

test('a view takes what is newer, and nothing of another room', () => {
  const view = new AiRoomViewScope()
  const token = view.select('room', 'anna')
  const accept = (revision: number) => view.acceptRevision(token, 'task', revision)
  // Zero and fractions are refused like old revisions; a repeated 3 is told apart as 'same'.
  expect([0, 2.5, 3, 3, 2, 4].map(accept)).toEqual(['stale', 'stale', 'new', 'same', 'stale', 'new'])
  expect(view.select('room', 'anna')).toBe(token)
  view.select('other', 'anna')
  expect(accept(5)).toBe('stale')
})
