import type { StartSealingWorker } from './pool.ts'

/** A web worker; the bundler finds its script by this very expression. */
export const startPageWorker: StartSealingWorker = ({ reply, failure }) => {
  const worker = new Worker(new URL('./pageWorkerScript.ts', import.meta.url), { type: 'module' })
  worker.addEventListener('message', ({ data }) => reply(data))
  worker.addEventListener('error', failure)
  return {
    post: (job, transfer) => worker.postMessage(job, transfer),
    stop: () => worker.terminate(),
  }
}
