/*
 * Puts a Node thread behind the interface that the sealing pool expects.
 */
import { Worker } from 'node:worker_threads'

import type { StartSealingWorker } from './pool.ts'

export const startNodeWorker: StartSealingWorker = ({ reply, failure }) => {
  const worker = new Worker(new URL('./nodeWorkerScript.ts', import.meta.url))
  // Without this a running thread would keep the process from exiting.
  worker.unref()
  worker.on('message', reply)
  worker.on('error', failure)
  return {
    post: (job, transfer) => worker.postMessage(job, transfer),
    stop: () => void worker.terminate(),
  }
}
