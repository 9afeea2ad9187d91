/**
 * Gives waiting code one common way to stop: a signal is checked or listened to, and its abort
 * becomes a single kind of error that callers can recognise.
 */
const MESSAGE = 'AI_RUN_CANCELLED'

/** Whoever waited has gone away. */
export class AiRunCancelledError extends Error {
  constructor() {
    super(MESSAGE)
    this.name = 'AiRunCancelledError'
  }
}

/**
 * The message counts as well as the class, so an error that was made anew with the same text is
 * still recognised.
 */
export const isAiRunCancelled = (error: unknown) =>
  error instanceof AiRunCancelledError || (error instanceof Error && error.message === MESSAGE)

export function throwIfCancelled(signal: AbortSignal | undefined) {
  if (signal?.aborted) throw new AiRunCancelledError()
}

/** Ends early, and fails, when it is cancelled. */
export function pause(milliseconds: number, signal?: AbortSignal): Promise<void> {
  // An aborted signal fires no further event, so without this check the pause would last its full
  // time.
  throwIfCancelled(signal)
  return new Promise((resolve, reject) => {
    const stop = () => {
      clearTimeout(timer)
      reject(new AiRunCancelledError())
    }
    const timer = setTimeout(() => {
      signal?.removeEventListener('abort', stop)
      resolve()
    }, milliseconds)
    signal?.addEventListener('abort', stop, { once: true })
  })
}
