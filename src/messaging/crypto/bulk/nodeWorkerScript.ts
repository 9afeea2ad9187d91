/*
 * Answers each job from the parent thread, handing the piece back by transfer.
 */
import { parentPort } from 'node:worker_threads'

import { answerJob } from './work.ts'

parentPort!.on('message', (job) => {
  void answerJob(job, (reply, transfer) => parentPort!.postMessage(reply, transfer))
})
