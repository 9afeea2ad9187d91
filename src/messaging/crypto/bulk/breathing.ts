/** Longest time that bulk work may hold the thread: a frame lasts 16 ms and has other work to do. */
const HOLD_MS = 5

const nextTurn = (): Promise<void> => {
  const { scheduler } = globalThis as { scheduler?: { yield?: () => Promise<void> } }
  if (scheduler?.yield) return scheduler.yield()
  return new Promise((resolve) => setTimeout(resolve))
}

/** Lets the event loop run whenever the work since the last pause has taken long enough to be felt. */
export function createBreathing() {
  let since = performance.now()
  return async () => {
    if (performance.now() - since < HOLD_MS) return
    await nextTurn()
    since = performance.now()
  }
}
