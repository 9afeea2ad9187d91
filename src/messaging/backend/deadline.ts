const REQUEST_MS = 20_000

/** Gives up on `run` after a while: it fails with `lateMessage`, and the signal it was given is aborted. */
export async function withRequestDeadline<T>(
  run: (signal: AbortSignal) => PromiseLike<T>,
  ms = REQUEST_MS,
  lateMessage = 'request_timeout',
): Promise<T> {
  const abort = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new Error(lateMessage))
      abort.abort()
    }, ms)
  })
  try {
    return await Promise.race([run(abort.signal), late])
  } finally {
    clearTimeout(timer)
  }
}
