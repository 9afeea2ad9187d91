import type { CloudCommand } from '../../../supabase/functions/_cloud/contract.ts'

/** A bot's commands as a text to change: one a line, with what it does behind a dash. */
export const commandsText = (commands: readonly CloudCommand[]) =>
  commands.map(({ command, description }) => `${command} — ${description}`).join('\n')

/** The first dash ends the command, any other belongs to what it does. A hyphen counts where it stands alone. */
const DASH = /\s*[—–]\s*|\s+-\s+/

export function parseCommands(text: string): CloudCommand[] {
  const lines = text.split('\n').filter((line) => line.trim())
  return lines.map((line) => {
    const dash = DASH.exec(line)
    const end = dash?.index ?? line.length
    return {
      command: line.slice(0, end).trim().replace(/^\//, ''),
      description: line.slice(end + (dash?.[0].length ?? 0)).trim(),
    }
  })
}
