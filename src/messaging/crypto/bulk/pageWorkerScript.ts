/*
 * Answers each job posted to this web worker, handing the piece back by transfer.
 */
import type { SealingJob } from './pool.ts'
import { answerJob } from './work.ts'

addEventListener('message', ({ data }: MessageEvent<SealingJob>) => {
  void answerJob(data, (reply, transfer) => postMessage(reply, { transfer }))
})
