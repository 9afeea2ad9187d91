import type { Translate } from '../../../i18n/index.ts'
import type { ServerCommandResult } from '../../data/index.ts'
import { quotedOutput, shownOutput } from '../output.ts'
import { redactTerminalOutput } from '../redactTerminalOutput.ts'

export type Run = {
  id: string
  command: string
  state: 'running' | 'completed' | 'failed'
  /** Without what opens doors. */
  output: string
  folder?: string
  exitCode?: number | null
  isShortened?: boolean
}

const REMEMBERED = 24
const SHARED_COMMAND = 2000

/** The newest comes last; a run that is known takes its own place. */
export const withRun = (runs: readonly Run[] = [], run: Run): readonly Run[] =>
  (runs.some(({ id }) => id === run.id)
    ? runs.map((each) => (each.id === run.id ? run : each))
    : [...runs, run]
  ).slice(-REMEMBERED)

export const endOf = (run: Run, result: ServerCommandResult): Run => ({
  ...run,
  state: result.status === 'succeeded' ? 'completed' : 'failed',
  output: shownOutput(result),
  folder: result.workingDirectory,
  exitCode: result.exitCode,
  isShortened: result.truncated,
})

/** What the people and agents of a room get to read. Chats join single lines, and leave code as it is. */
export function sharedText(t: Translate, server: string, { command, state, output, folder, exitCode }: Run) {
  return [
    `[${server}] $ ${redactTerminalOutput(command).slice(0, SHARED_COMMAND)}`,
    `${t(`serverTerminal.${state}`)} · ${t('serverTerminal.exitCode')} ${exitCode ?? '—'}`,
    ...(folder ? [`${t('serverTerminal.currentDirectory')}: ${folder}`] : []),
    output ? quotedOutput(output) : t('serverTerminal.noOutput'),
  ].join('\n\n')
}
