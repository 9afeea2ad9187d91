const REQUEST_MS = 20_000

/** Gives up on `run` after a while: it fails with `lateMessage`, and the signal it was given is aborted. */
export async function withRequestDeadline<T>(
  run: (signal: AbortSignal) => PromiseLike<T>,
  milliseconds = REQUEST_MS,
  lateMessage = 'request_timeout',
): Promise<T> {
  const controller = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const deadline = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new Error(lateMessage))
      controller.abort()
    }, milliseconds)
  })
  try {
    return await Promise.race([run(controller.signal), deadline])
  } finally {
    clearTimeout(timer)
  }
}
