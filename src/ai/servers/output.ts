import type { ServerCommandResult } from '../data/index.ts'
import { redactTerminalOutput } from './redactTerminalOutput.ts'

const IN_CHATS = 5000

/** All that a command said, without what opens doors. */
export const shownOutput = ({ stdout, stderr }: Pick<ServerCommandResult, 'stdout' | 'stderr'>): string =>
  redactTerminalOutput([stdout.trimEnd(), stderr.trimEnd()].filter(Boolean).join('\n'))

/** For a chat, as it stood in the terminal: its lines and columns mean something. */
export const quotedOutput = (output: string): string =>
  `\`\`\`\n${output.slice(0, IN_CHATS).replaceAll('```', "'''")}\n\`\`\``
