import { ready } from '../sodium.ts'
import { applyKeystream } from './keystream.ts'
import type { SealingJob, SealingReply } from './pool.ts'

/** What every worker does, wherever it runs. */
export async function answerJob(
  { id, piece, offset, key, nonce }: SealingJob,
  post: (reply: SealingReply, transfer: ArrayBuffer[]) => void,
) {
  await ready()
  const result = applyKeystream(piece, offset, key, nonce)
  post({ id, piece: result }, [result.buffer as ArrayBuffer])
}
