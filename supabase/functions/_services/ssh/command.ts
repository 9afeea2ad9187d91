import type { Shell } from './client.ts'

export type Outcome = {
  stdout: string
  stderr: string
  /** Missing when the connection broke first: the command may still be running. */
  exitCode?: number | null
  truncated: boolean
  /** Where the next command begins. */
  folder: string
}

/** Runs a command where the last one ended, as if somebody sat there and typed. */
export async function runIn(
  shell: Shell,
  folder: string,
  command: string,
  signal: AbortSignal,
): Promise<Outcome> {
  const mark = `talvek-${crypto.randomUUID()}:`
  const where = folder ? `cd ${quote(folder)} || exit` : ':'
  // told at the very end, also by a command that leaves the shell itself
  const script = `trap 'printf "\\n%s%s" ${mark} "$PWD" >&2' EXIT\n${where}\n${command}\n`
  const { stdout, stderr, exitCode } = await shell.run(script, signal)
  const [said, last] = stderr.text.split(`\n${mark}`)
  return {
    stdout: stdout.text,
    stderr: said,
    exitCode,
    truncated: stdout.cut || stderr.cut,
    folder: last || folder,
  }
}

const quote = (text: string) => `'${text.replaceAll("'", `'\\''`)}'`
