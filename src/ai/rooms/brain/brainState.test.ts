/*
 * Runs the Brain state against a fake platform, then checks the text read from an entry. The
 * helper shows the state and waits for its first read, so a test starts from loaded memories and
 * can signal a change, hold an answer back or let a command fail. Command ids are counted, which
 * makes a repeated command distinguishable from a new one.
 */
import { expect, test, vi } from 'vitest'
import type { RoomMemory, RoomMemoryCommand, RoomMemoryReceipt } from '../../data/index.ts'
import { createBrainState } from './brainState.ts'
import { memoryText } from './memoryText.ts'

/**
 * Version 3, editable and in conversation 'room' are what lets an update through to sending; a
 * test overrides one of them to be turned away before that.
 */
const memoryOf = (id: string, more: Partial<RoomMemory> = {}): RoomMemory => ({
  id,
  conversationId: 'room',
  version: 3,
  editable: true,
  scopeType: 'room',
  status: 'active',
  sourceType: 'user_rule',
  safeMemory: { rule: 'Отвечай коротко' },
  updatedAt: '',
  ...more,
})
/**
 * Answers as a service that accepted the command: the version goes up by one, so an entry at 3
 * comes back at 4.
 */
const receipt = ({ expectedVersion, ...command }: RoomMemoryCommand): RoomMemoryReceipt => ({
  ...command,
  version: expectedVersion + 1,
  updatedAt: '2027-01-01T00:00:00Z',
})

async function setUp(...memories: RoomMemory[]) {
  // Replaced by the real listener once show() subscribes.
  let changed = () => {}
  // Every read gives the same memories, whatever was changed meanwhile, unless a test queues
  // another answer.
  const overviews = vi.fn(async () => ({ available: true, memories, events: [] }))
  const change = vi.fn(async (_: string, command: RoomMemoryCommand) => receipt(command))
  const failures: string[] = []
  let last = 0
  const brain = createBrainState({
    roomId: 'room',
    userId: 'anna',
    platform: {
      getRoomBrainOverview: overviews,
      getRoomBrainModelStrategy: async () => ({ mode: 'auto' }),
      subscribeToRoomBrain: (_, listener) => {
        changed = listener
        return () => {}
      },
      setRoomMemoryStatus: change,
    },
    tellOfFailure: (failure) => failures.push(failure),
    newId: () => `command ${++last}`,
  })
  const hide = brain.show()
  // The state starts out loading, so this passes only once the first read has settled.
  await vi.waitFor(() => expect(brain.store.getState().loading).toBe(false))
  const shown = () => brain.store.getState().overview!.memories
  // Wrapped, so that a call reaches the listener held at that moment and not the empty one from
  // the start.
  return { brain, hide, overviews, change, failures, shown, changed: () => changed() }
}

test('what is forgotten is gone at once, and an older answer does not bring it back', async () => {
  const memory = memoryOf('rule')
  const { brain, overviews, shown, changed } = await setUp(memory)
  const older = Promise.withResolvers<{ available: true; memories: RoomMemory[]; events: [] }>()
  // The first queued answer is for the read that changed() starts, the second for the read that
  // follows the update. That second one never settles; otherwise the fake's unchanged list would
  // replace the result being tested.
  overviews.mockReturnValueOnce(older.promise).mockReturnValueOnce(new Promise(() => {}))
  changed()
  await brain.updateMemory(memory, 'forgotten')
  // This read began before the update and still carries version 3 with its rule. The update has
  // started a newer read since, so its answer is dropped.
  older.resolve({ available: true, memories: [memory], events: [] })
  // Lets the promise callbacks run first, so a late overwrite would be seen.
  await new Promise((resolve) => setTimeout(resolve))
  expect(shown()).toMatchObject([{ status: 'forgotten', version: 4, safeMemory: {} }])
})

test('changes go one at a time, and one without an answer is repeated as the same one', async () => {
  const [first, second] = [memoryOf('first'), memoryOf('second')]
  const { brain, change, failures } = await setUp(first, second)
  change.mockRejectedValueOnce(new Error('brain_memory_reply_unconfirmed'))
  // The second call finds the first still being sent and is dropped, not queued: 'second' never
  // shows up among the commands.
  await Promise.all([brain.updateMemory(first, 'disabled'), brain.updateMemory(second, 'disabled')])
  expect(failures).toEqual(['failed'])
  // The failed command was kept under the same id, version and status, so 'command 1' goes out
  // again.
  await brain.updateMemory(first, 'disabled')
  await brain.updateMemory(first, 'disabled') // it is done
  expect(change.mock.calls.map(([, { memoryId, commandId }]) => [memoryId, commandId])).toEqual([
    ['first', 'command 1'],
    ['first', 'command 1'],
  ])
  // Version 0 is below the lowest one accepted, so this is reported as stale without anything
  // being sent.
  await brain.updateMemory(memoryOf('old', { version: 0 }), 'disabled')
  expect(failures).toEqual(['failed', 'stale'])
  expect(change).toHaveBeenCalledTimes(2)
})

test('nobody hears of a change whose screen is gone', async () => {
  const memory = memoryOf('rule')
  const { brain, hide, change, failures, shown } = await setUp(memory)
  change.mockRejectedValueOnce({ code: '42501' })
  // The command is already on its way when the screen is hidden; its refusal arrives afterwards.
  const done = brain.updateMemory(memory, 'disabled')
  hide()
  await done
  expect(failures).toEqual([])
  expect(shown()).toEqual([memory])
  // hide() clears this itself, as an ended update no longer reports that it is done.
  expect(brain.store.getState().busyMemoryId).toBeUndefined()
})

// In order: a rule wins over a goal; other content is joined; with no text in it the kind is read;
// with nothing at all the source type is.
test.each([
  [{ rule: 'Правило', goal: 'Цель' }, 'Правило'],
  [{ summary: { source: 'chat', facts: ['раз', 'два'], mood: 'три', kind: 'x' } }, 'раз · два · три'],
  [{ kind: 'room_note', version: 1 }, 'room note'],
  [{}, 'user rule'],
])('of %j people read "%s"', (safeMemory, text) =>
  expect(memoryText({ safeMemory, sourceType: 'user_rule' })).toBe(text),
)
