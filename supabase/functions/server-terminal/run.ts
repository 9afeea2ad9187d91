import type { ServerCommandResult, ServerConnection } from '../_brain/rules/services.ts'
import { Refusal } from '../_platform/function.ts'
import type { Platform } from '../_platform/platform.ts'
import { signIn } from '../_services/ssh/client.ts'
import { runIn } from '../_services/ssh/command.ts'
import { told } from './input.ts'
import { createServers } from './servers.ts'

/** A hosted function lives 150 s. */
const LONGEST_MS = 100_000

/** `at`: the server and the folder that were shown to whoever has agreed. */
export type Command = { at: ServerConnection; room?: string; command: string }

/** Refuses only while nothing has happened. Once the command is on its way, whatever is known of it is the answer. */
export async function carryOut(
  platform: Platform,
  me: string,
  { at, room, command }: Command,
): Promise<ServerCommandResult> {
  const servers = createServers(platform, me)
  const { connection, server } = await servers.toUse(at.id, room)
  if (!(['host', 'port', 'username'] as const).every((name) => connection[name] === at[name])) {
    throw new Refusal(409, 'Сервер за это время сменили. Проверьте команду ещё раз.')
  }
  const shell = await signIn(platform, server).catch(told)
  const signal = AbortSignal.any([platform.ending, AbortSignal.timeout(LONGEST_MS)])
  const { folder, exitCode, stderr, ...outcome } = await runIn(
    shell,
    at.workingDirectory,
    command,
    signal,
  ).finally(shell.close)
  if (folder !== connection.workingDirectory) await servers.moved(at.id, folder)
  const unseen = 'Связь прервалась раньше, чем команда закончилась. Проверьте на сервере, что из неё вышло.'
  return {
    ...outcome,
    status: exitCode === 0 ? 'succeeded' : exitCode === undefined ? 'uncertain' : 'failed',
    stderr: exitCode === undefined ? `${stderr}\n${unseen}`.trim() : stderr,
    exitCode: exitCode ?? null,
    command,
    workingDirectory: folder,
    connection: { ...connection, workingDirectory: folder },
  }
}
