/*
 * Fits server commands into the shared flow of `createReviewed`: how one is prepared, how it is
 * run, and what the room is told. The result becomes chat text through `outputOf`.
 */
import type {
  PreparedServerCommand,
  ServerCommandResult,
} from '../../../../supabase/functions/_brain/rules/services.ts'
import type { MessageAgent } from '../../../messaging/index.ts'
import { quotedOutput, shownOutput } from '../../servers/output.ts'
import { createReviewed, type Reviewed } from './reviewed.ts'
import { type ProposalRoom, whileAtWork } from './room.ts'

export type ServerCommand = Reviewed<'terminalAction', PreparedServerCommand>

/** One command for a connected server. */
export function createServerCommand(room: ProposalRoom): ServerCommand {
  const { place, data, t } = room
  // Spreading `false` adds nothing, so with `model` off the key is left out altogether. The
  // activity agent uses that.
  const agent = (id: string, emoji: string, model = true): MessageAgent => ({
    id,
    name: 'SSH Agent',
    role: t('serverTerminal.headerHint'),
    emoji,
    ...(model && { model: { kind: 'tool', provider: 'ruvo', id: 'ssh' } }),
  })

  return createReviewed('terminalAction', room, {
    isKnownThere: true,
    prepare: ({ connectionId, command }, taskId) =>
      data.prepareServerCommand(connectionId, command, place.roomId, taskId),
    // Just the token from the preparation is sent, not the command text, so nothing can be run
    // here that wasn't prepared first.
    execute: ({ confirmationToken }) =>
      whileAtWork(room, agent('ssh-operator-activity', '🖥️', false), t('serverTerminal.running'), () =>
        data.executeServerCommand(confirmationToken),
      ),
    tell: (result) => ({ agent: agent('ssh-operator', '🖥️'), text: outputOf(result, t) }),
    failed: () => ({
      title: t('serverTerminal.errorTitle'),
      prepare: t('serverTerminal.prepareFailed'),
      execute: t('serverTerminal.executeFailed'),
      untold: t('serverTerminal.shareFailed'),
      agent: agent('ssh-operator-error', '⚠️'),
    }),
  })
}

/** Everybody in the room reads it: without what opens doors. Who failed in silence didn't succeed. */
export function outputOf(
  {
    status,
    stdout,
    stderr,
    exitCode,
  }: Pick<ServerCommandResult, 'status' | 'stdout' | 'stderr' | 'exitCode'>,
  t: ProposalRoom['t'],
): string {
  // Output goes before status: a failed command that printed something is told by its output
  // alone, without the exit code.
  const output = shownOutput({ stdout, stderr })
  if (output) return quotedOutput(output)
  // Reached when there is no output to show. `??` keeps an exit code of 0 and puts a dash for a
  // missing one.
  return status === 'succeeded'
    ? t('serverTerminal.noOutput')
    : `${t('serverTerminal.failed')} · ${t('serverTerminal.exitCode')} ${exitCode ?? '—'}`
}
