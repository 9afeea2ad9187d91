// One run at a time of work that brings something up to date.

export type Run = {
  /** Joins a run under way. */
  join(): Promise<void>
  /** A run that begins after this call, so that it sees what was changed just before. */
  fresh(): Promise<void>
}

export function createRun(work: () => Promise<void>): Run {
  let running: Promise<void> | undefined
  let next: Promise<void> | undefined

  function start(): Promise<void> {
    const run = work().finally(() => {
      if (running === run) running = undefined
    })
    running = run
    return run
  }

  async function afterThis(): Promise<void> {
    while (running) await running.catch(() => {})
    next = undefined
    return start()
  }

  return {
    join: () => running ?? start(),
    fresh: () => (running ? (next ??= afterThis()) : start()),
  }
}

/** Shares what is under way for a key with everybody who asks for the same meanwhile. */
export function createSharing<T>() {
  const running = new Map<string, Promise<T>>()
  return (key: string, work: () => Promise<T>): Promise<T> => {
    let promise = running.get(key)
    if (!promise) {
      promise = work().finally(() => running.delete(key))
      running.set(key, promise)
    }
    return promise
  }
}
