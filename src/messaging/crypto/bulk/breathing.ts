/** Longest time that bulk work may hold the thread: a frame lasts 16 ms and has other work to do. */
const HOLD_MS = 3

function nextTurn(): Promise<void> {
  const { scheduler } = globalThis as { scheduler?: { yield?: () => Promise<void> } }
  if (scheduler?.yield) return scheduler.yield()
  // A timer would wait for some milliseconds where it can be had without.
  return new Promise((resolve) => (typeof setImmediate === 'function' ? setImmediate : setTimeout)(resolve))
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
