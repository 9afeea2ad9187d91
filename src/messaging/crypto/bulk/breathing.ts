/** Longest time that bulk work may hold the thread: a frame lasts 16 ms and has other work to do. */
const HOLD_MS = 3

/** Behind everything that waits already. A timer would sleep for some milliseconds, `scheduler.yield` jump the queue. */
const nextTurn = () =>
  new Promise<void>((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => {
      port1.close()
      resolve()
    }
    port2.postMessage(null)
  })

/** Lets the event loop run whenever the work since the last pause has taken long enough to be felt. */
export function createBreathing() {
  let since = performance.now()
  return async () => {
    if (performance.now() - since < HOLD_MS) return
    await nextTurn()
    since = performance.now()
  }
}
