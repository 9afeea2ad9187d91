/** Repeats work, one run at a time. A failed run is made up for by the next. Gives the function that ends it. */
export function every(ms: number, work: () => Promise<unknown> | void): () => void {
  let running = false
  const timer = setInterval(() => {
    if (running) return
    running = true
    void Promise.resolve()
      .then(work)
      .catch(() => {})
      .finally(() => {
        running = false
      })
  }, ms)
  return () => clearInterval(timer)
}
