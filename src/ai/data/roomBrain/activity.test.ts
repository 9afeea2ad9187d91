/*
 * Tests how task counts are chosen, checked and reloaded, with `read` replaced by functions of the
 * test, so neither a service nor a timer is involved.
 */
import { expect, test } from 'vitest'
import type { RoomActivitySnapshot } from '../records/index.ts'
import { createRoomActivityMonitor, loadRoomActivity, selectRoomActivity } from './activity.ts'

const room = (conversationId: string, counts: unknown = { running: 1 }) => ({ conversationId, counts })
/**
 * `more` is spread last and can override the version or the account of an otherwise valid answer.
 */
const load = (rooms: unknown, more: object = {}) =>
  loadRoomActivity({
    actorId: 'anna',
    roomIds: ['a', 'b'],
    signal: new AbortController().signal,
    read: async () => ({ version: 1, actorId: 'anna', rooms, ...more }),
  })

test('what waits for a person is told before what goes on by itself', () => {
  // `running` has the larger number, but order decides and not size; `uncertain` is skipped
  // because it is 0.
  expect(selectRoomActivity({ running: 5, waiting_input: 1, uncertain: 0 })).toEqual({
    status: 'waiting_input',
    count: 1,
  })
  expect(selectRoomActivity({ running: 0 })).toBeNull()
})

test.each<[string, unknown, object, string]>([
  ['another account', [], { actorId: 'boris' }, 'scope_mismatch'],
  ['a room nobody asked for', [room('c')], {}, 'invalid'],
  ['a room twice', [room('a'), room('a')], {}, 'invalid'],
  ['a finished state', [room('a', { completed: 1 })], {}, 'invalid'],
  ['half a task', [room('a', { running: 0.5 })], {}, 'invalid'],
])('%s makes the whole answer worthless', async (_, rooms, more, code) => {
  await expect(load(rooms, more)).rejects.toThrow(`brain_room_activity_${code}`)
})

test('many wishes during a load make one more, and only its answer is told', async () => {
  // Holds the resolver of each read, so the test decides when a load ends; its length is the
  // number of reads begun.
  const answers: ((count: number) => void)[] = []
  const told: RoomActivitySnapshot[] = []
  const monitor = createRoomActivityMonitor({
    actorId: 'anna',
    roomIds: ['a'],
    onChange: (snapshot) => told.push(snapshot),
    read: () =>
      new Promise((resolve) =>
        answers.push((running) => resolve({ version: 1, actorId: 'anna', rooms: [room('a', { running })] })),
      ),
  })
  void monitor.refresh()
  // The first refresh calls `read` before it returns, so `answers[0]` exists below. These three
  // only mark that one more load is wanted.
  for (let at = 0; at < 3; at++) void monitor.refresh()
  answers[0](1)
  await expect.poll(() => answers.length).toBe(2)
  answers[1](2)
  await expect.poll(() => told).toEqual([{ actorId: 'anna', available: true, rooms: { a: { running: 2 } } }])
  // Switching off tells the empty snapshot at once, and the refresh after it reads nothing: there
  // are still two reads.
  monitor.reset(false)
  void monitor.refresh()
  expect(told.at(-1)).toEqual({ actorId: 'anna', available: false, rooms: {} })
  expect(answers).toHaveLength(2)
})
