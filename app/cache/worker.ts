// The only thread that opens the database and writes media files. One request at a time, in order.
import { parentPort, workerData } from 'node:worker_threads'
import { createCacheOperations } from './operations.ts'
import type { WorkerRequest } from './operations.ts'

export type CacheWorkerMessage = { id: number; request: WorkerRequest }
export type CacheWorkerReply = { id: number; result: unknown } | { id: number; error: string }

const { root } = workerData as { root: string }
const operations = createCacheOperations({ root })

parentPort!.on('message', ({ id, request }: CacheWorkerMessage) => {
  let reply: CacheWorkerReply
  try {
    reply = { id, result: operations.run(request) }
  } catch {
    // Reasons stay here: the page acts on success or failure, and texts of SQLite may hold private data.
    reply = { id, error: 'cache_operation_failed' }
  }
  parentPort!.postMessage(reply)
})
