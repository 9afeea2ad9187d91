import { join } from 'node:path'
import { Worker } from 'node:worker_threads'
import type { CacheRequest } from '../../src/lib/bridge.ts'
import type { ResolvedMedia, WorkerRequest } from './operations.ts'
import type { CacheWorkerMessage, CacheWorkerReply } from './worker.ts'

export type { ResolvedMedia } from './operations.ts'

export type Cache = ReturnType<typeof startCache>

type Pending = { resolve: (result: unknown) => void; reject: (error: Error) => void }

/**
 * Starts the cache worker. `directory` is the user data folder; `worker` is the address of the built worker,
 * where there is one. Any Node process can call this, so what needs a cache can be tested on a real one.
 */
export function startCache({ directory, worker: file }: { directory: string; worker?: URL }) {
  const worker = new Worker(file ?? new URL('./worker.ts', import.meta.url), {
    workerData: { root: join(directory, 'local-cache-v1') },
  })
  const pending = new Map<number, Pending>()
  let lastId = 0
  let stopped = false

  worker.on('message', (reply: CacheWorkerReply) => {
    const call = pending.get(reply.id)
    pending.delete(reply.id)
    if ('error' in reply) call?.reject(new Error(reply.error))
    else call?.resolve(reply.result)
  })
  worker.on('error', fail)
  worker.on('exit', fail)

  function fail() {
    stopped = true
    for (const call of pending.values()) call.reject(new Error('cache_unavailable'))
    pending.clear()
  }

  function ask(request: WorkerRequest) {
    if (stopped) return Promise.reject(new Error('cache_unavailable'))
    const id = ++lastId
    return new Promise<unknown>((resolve, reject) => {
      pending.set(id, { resolve, reject })
      worker.postMessage({ id, request } satisfies CacheWorkerMessage)
    })
  }

  return {
    request: (request: CacheRequest) => ask(request),
    /** Where a cached file lies; null when it is gone, expired or of an earlier session. */
    resolve: (token: string, id: string) =>
      ask({ op: 'resolve', token, id }) as Promise<ResolvedMedia | null>,
    async stop() {
      fail()
      await worker.terminate()
    },
  }
}
