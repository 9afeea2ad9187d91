import type { IpcMain } from 'electron'
import type { Trust } from './trust.ts'

/** The page that asked. It may have changed while the shell waited, so ask again after each wait. */
export type Caller = { isTrusted: () => boolean }

export type AnswerCall = ReturnType<typeof createCalls>

/** Answers a channel of the bridge. Whoever isn't trusted gets `refused()`, and nothing happens. */
export function createCalls({ ipcMain, trust }: { ipcMain: Pick<IpcMain, 'handle'>; trust: Trust }) {
  return <Answer>(
    channel: string,
    refused: () => Answer,
    answer: (caller: Caller, ...args: unknown[]) => Answer | Promise<Answer>,
  ) => {
    ipcMain.handle(channel, (event, ...args: unknown[]) => {
      const caller = { isTrusted: () => trust.isTrustedSender(event) }
      return caller.isTrusted() ? answer(caller, ...args) : refused()
    })
  }
}
