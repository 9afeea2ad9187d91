// Work that several want at once, and each may give up.

export type Asker = { signal?: AbortSignal; progress?: (done: number, total: number) => void }

type Run<T> = {
  askers: Set<Asker>
  /** How far it has come, for those who join later. */
  reached?: [done: number, total: number]
  stopping: AbortController
  result: Promise<T>
}

/** One run for all who ask for the same key. Each hears how it gets on; it stops when the last one has given up. */
export function createTogether<T>() {
  const runs = new Map<string, Run<T>>()

  function begin(key: string, work: (asker: Required<Asker>) => Promise<T>): Run<T> {
    const abandoned = runs.get(key)?.result
    const stopping = new AbortController()
    const { signal } = stopping
    const progress = (done: number, total: number) => {
      run.reached = [done, total]
      for (const asker of run.askers) asker.progress?.(done, total)
    }
    const start = async () => {
      await abandoned?.catch(() => {}) // it may still hold what this one needs
      try {
        signal.throwIfAborted()
        return await work({ signal, progress })
      } finally {
        if (runs.get(key) === run) runs.delete(key)
      }
    }
    const run: Run<T> = { askers: new Set(), stopping, result: start() }
    runs.set(key, run)
    return run
  }

  return (key: string, { signal, progress }: Asker, work: (asker: Required<Asker>) => Promise<T>) =>
    new Promise<T>((resolve, reject) => {
      if (signal?.aborted) return reject(signal.reason)
      const known = runs.get(key)
      const run = known && !known.stopping.signal.aborted ? known : begin(key, work)
      const asker = { progress }
      run.askers.add(asker)
      if (run.reached) progress?.(...run.reached)

      function giveUp() {
        run.askers.delete(asker)
        if (!run.askers.size) run.stopping.abort()
        reject(signal!.reason)
      }
      signal?.addEventListener('abort', giveUp, { once: true })
      void run.result.then(resolve, reject).finally(() => signal?.removeEventListener('abort', giveUp))
    })
}
