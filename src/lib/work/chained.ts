/** Works now, and again a pause after each run is over: never two at once. Gives the function that ends it. */
export function chained(pauseMs: number, work: () => Promise<unknown>): () => void {
  let isOver = false
  let timer: ReturnType<typeof setTimeout> | undefined

  async function run() {
    await work().catch(() => {}) // the next run makes up for it
    if (!isOver) timer = setTimeout(() => void run(), pauseMs)
  }

  void run()
  return () => {
    isOver = true
    clearTimeout(timer)
  }
}
