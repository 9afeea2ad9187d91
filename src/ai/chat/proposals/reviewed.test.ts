/*
 * Checks the review flow by way of server commands: which proposal is shown, that a retry doesn't
 * begin a second run, and what the room reads of the result. The helper builds a fake room with a
 * task board, a service and a messenger, and starts showing offers at once. A test then puts
 * proposals on the board, waits for the review and runs it. Handing one room's `kept` to the next
 * plays a restart, since the decided mark is all that passes between them.
 */
import { expect, test, vi } from 'vitest'
import { createStore } from 'zustand/vanilla'
import type { ServerCommandDraft } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { TaskBoardState } from '../tasks/board.ts'
import { createServerCommand, outputOf } from './command.ts'
import type { ProposalRoom } from './room.ts'

const t = ((key: string) => key.split('.').at(-1)!) as unknown as ProposalRoom['t']
const fenced = (output: string) => `\`\`\`\n${output}\n\`\`\``
const ran = { status: 'succeeded', stdout: 'готово', stderr: '', exitCode: 0 }

/** A room whose tasks propose commands; `kept` is what the computer remembers of it. */
function open({
  execute = async (): Promise<object> => ran,
  post = async () => true,
  kept = { until: '' },
} = {}) {
  const store = createStore(() => ({ snapshots: [] }) as unknown as TaskBoardState)
  const executed: string[] = []
  const told: string[] = []
  const alerts: string[] = []
  const room = {
    t,
    place: { userId: 'anna', roomId: 'room', current: () => true, scope: { current: () => true } },
    board: { store },
    data: {
      proposalsDecidedUntil: async () => kept.until,
      // The first three arguments (user, room and kind) are skipped. The mark is written into the
      // shared object, where a later room reads it.
      decideProposals: async (...[, , , until]: string[]) => void (kept.until = until),
      // The random part sets each preparation's token apart, so equal tokens in `executed` show
      // that an earlier preparation was used again.
      prepareServerCommand: async (_: string, command: string) => ({
        confirmationToken: `${command} ${Math.random()}`,
        command,
      }),
      executeServerCommand: (token: string) => {
        executed.push(token)
        return execute()
      },
    },
    messenger: {
      sendAgentText: async () => 'working',
      deleteMessages: async () => {},
      refreshConversationMessages: async () => {},
      postAgentResult: async (_: string, text: string) => {
        told.push(text)
        return post()
      },
    },
    showAlert: (title: string) => void alerts.push(title),
  } as unknown as ProposalRoom
  const command = createServerCommand(room)
  // Replaces the whole board: a proposal left out of the call is gone from it.
  const propose = (...proposed: [taskId: string, proposedAt: string, command: string][]) =>
    store.setState({
      snapshots: proposed.map(([taskId, proposedAt, text]) => ({
        runtime: { taskId },
        proposedAt,
        terminalAction: { command: text } as ServerCommandDraft,
      })) as unknown as TaskBoardState['snapshots'],
    })
  command.show()
  const shown = () => command.store.getState().review?.offer.draft.command
  return { command, propose, shown, executed, told, alerts, kept }
}

async function run({ command }: ReturnType<typeof open>) {
  await command.prepare()
  await command.execute()
}

test('the newest proposal stands there until it is decided, also in another window and after a restart', async () => {
  const first = open()
  first.propose(['b', '2', 'uptime'], ['a', '1', 'ls'])
  await vi.waitFor(() => expect(first.shown()).toBe('uptime'))
  first.propose(['a', '1', 'ls'])
  expect(first.shown()).toBe('ls') // the newer one was carried out elsewhere
  first.propose(['b', '2', 'uptime'], ['a', '1', 'ls'])
  // Closing moves the decided mark to '2'. Neither 'uptime' at '2' nor 'ls' at '1' lies above it,
  // so the older proposal doesn't step forward.
  first.command.close()
  expect(first.shown()).toBeUndefined()

  const second = open({ kept: first.kept })
  // The mark read from `kept` is '2', so 'df' at '3' is offered. 'uptime' at '2' isn't, even when
  // it stands alone on the board.
  second.propose(['c', '3', 'df'], ['b', '2', 'uptime'])
  await vi.waitFor(() => expect(second.shown()).toBe('df'))
  second.propose(['b', '2', 'uptime'])
  expect(second.shown()).toBeUndefined()
})

test('a command that ran is not offered again when the room could not be told', async () => {
  const room = open({ post: () => Promise.reject(new Error('offline')) })
  room.propose(['a', '1', 'ls'])
  await vi.waitFor(() => expect(room.shown()).toBe('ls'))
  // The command succeeds and just the post rejects, so the card goes away and the alert bears the
  // `untold` title, not the one for a failed run.
  await run(room)
  expect([room.shown(), room.executed.length, room.told, room.alerts]).toEqual([
    undefined,
    1,
    [fenced('готово')],
    ['shareFailed'],
  ])
})

test('whoever tries again after a lost answer asks for the first run, and never begins a second', async () => {
  const execute = vi.fn(async (): Promise<object> => ran).mockRejectedValueOnce(new Error('no answer'))
  const room = open({ execute })
  room.propose(['a', '1', 'rm -r cache'])
  await vi.waitFor(() => expect(room.shown()).toBe('rm -r cache'))
  await run(room)
  expect([room.shown(), room.alerts]).toEqual(['rm -r cache', ['errorTitle']])
  // After the failed run the prepared command is kept: prepare() shows it again without asking the
  // service, and back() doesn't drop it because the task was tried. The next run therefore sends
  // the same token, which makes two executions but one distinct token.
  await room.command.prepare()
  room.command.back()
  await run(room)
  expect(new Set(room.executed).size).toBe(1)
  expect([room.shown(), room.told]).toEqual([undefined, [fenced('готово')]])
})

test('a command whose computer died before the room knew of its end is offered there again', async () => {
  const dying = open({ execute: () => new Promise(() => {}) })
  dying.propose(['a', '1', 'ls'])
  await vi.waitFor(() => expect(dying.shown()).toBe('ls'))
  // Not awaited, because the execution never settles and this run never ends.
  void run(dying)
  await vi.waitFor(() => expect(dying.executed).toHaveLength(1))
  // `kept.until` is still empty here: for these commands the decision is recorded after the room
  // has been told. The next room therefore offers 'ls' again, and its finished run moves the mark
  // to '1'.
  const next = open({ kept: dying.kept })
  next.propose(['a', '1', 'ls'])
  await vi.waitFor(() => expect(next.shown()).toBe('ls'))
  await run(next)
  const later = open({ kept: next.kept })
  later.propose(['a', '1', 'ls'])
  await Promise.resolve()
  expect([next.told, later.shown()]).toEqual([[fenced('готово')], undefined])
})

// stderr follows stdout on a line of its own with the password's value hidden, and 6000 characters
// are cut to 5000. With no output at all, a success reads 'noOutput' and a failure gives its
// status and exit code.
test.each([
  [{ ...ran, stderr: 'password: 1234' }, fenced('готово\npassword: [REDACTED]')],
  [{ ...ran, stdout: 'а'.repeat(6000) }, fenced('а'.repeat(5000))],
  [{ ...ran, stdout: '' }, 'noOutput'],
  [{ ...ran, stdout: '', status: 'failed', exitCode: 3 }, 'failed · exitCode 3'],
] as [Parameters<typeof outputOf>[0], string][])('the room reads of %o', (result, text) => {
  expect(outputOf(result, t)).toBe(text)
})
