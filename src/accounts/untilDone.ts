import type { AppState } from '../service/surroundings.ts'

const FIRST_PAUSE_MS = 5_000
const LONGEST_PAUSE_MS = 5 * 60_000

/** Does a piece of work until it succeeds: again after growing pauses, and at once when the network is back. */
export function createUntilDone({
  work,
  appState,
}: {
  work: () => Promise<void>
  appState: Pick<AppState, 'observe'>
}) {
  let timer: ReturnType<typeof setTimeout> | undefined
  let pause = FIRST_PAUSE_MS
  let wanted = false
  let running = false

  function runAfter(ms: number) {
    clearTimeout(timer)
    timer = setTimeout(() => {
      timer = undefined
      void run()
    }, ms)
  }

  async function run() {
    if (running || !wanted) return
    running = true
    wanted = false
    try {
      await work()
      pause = FIRST_PAUSE_MS
      if (wanted && !timer) runAfter(0)
    } catch {
      wanted = true
      runAfter(pause)
      pause = Math.min(pause * 2, LONGEST_PAUSE_MS)
    }
    running = false
  }

  const unobserve = appState.observe((change) => {
    if (change !== 'online' || !wanted) return
    pause = FIRST_PAUSE_MS
    runAfter(0)
  })

  return {
    /** Asked for again while it runs, the work is done once more. */
    want(afterMs = 0) {
      wanted = true
      runAfter(afterMs)
    },
    stop() {
      clearTimeout(timer)
      wanted = false
      unobserve()
    },
  }
}
