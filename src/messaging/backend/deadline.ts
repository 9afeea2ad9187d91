/** Gives up on a request after a while and cancels it on the wire. */
export async function withRequestDeadline<T>(
  run: (signal: AbortSignal) => PromiseLike<T>,
  ms = 20_000,
  message = 'request_timeout',
): Promise<T> {
  const abort = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new Error(message))
      abort.abort()
    }, ms)
  })
  try {
    return await Promise.race([run(abort.signal), late])
  } finally {
    clearTimeout(timer)
  }
}
