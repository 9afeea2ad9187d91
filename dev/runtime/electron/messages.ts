// `ipcMain`: the shell's handlers, and what a bridge script's call gets from them.
export type Messages = ReturnType<typeof createMessages>
type Handler = (event: never, ...args: unknown[]) => unknown

export function createMessages() {
  const handlers = new Map<string, Handler>()

  return {
    ipcMain: {
      handle(channel, handler) {
        // A channel has at most one handler; `removeHandler` must free it before another can be
        // set.
        if (handlers.has(channel)) throw new Error(`Attempted to register a second handler for '${channel}'`)
        handlers.set(channel, handler)
      },
      removeHandler: (channel) => void handlers.delete(channel),
    } satisfies Pick<Electron.IpcMain, 'handle' | 'removeHandler'>,

    async invoke(
      channel: string,
      event: object,
      args: unknown[],
    ): Promise<{ value?: unknown; error?: string }> {
      // A missing handler, a throw and a rejected promise all become an `error` value, so this
      // never rejects. A handler on 'save' that throws `new Error('full')` gives "Error invoking
      // remote method 'save': Error: full".
      try {
        const handler = handlers.get(channel)
        if (!handler) throw new Error(`No handler registered for '${channel}'`)
        return { value: await handler(event as never, ...args) }
      } catch (error) {
        return { error: `Error invoking remote method '${channel}': ${String(error)}` }
      }
    },
  }
}
