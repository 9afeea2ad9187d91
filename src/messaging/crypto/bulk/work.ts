/*
 * Ciphers one piece of a larger text inside a worker, slice by slice, and hands its buffer back.
 */
import { ready } from '../sodium.ts'
import { applyKeystream, SLICE_BYTES } from './keystream.ts'
import type { SealingJob, SealingReply } from './pool.ts'

/** What every worker does, wherever it runs. */
export async function answerJob(
  { id, piece, length, offset, key, nonce }: SealingJob,
  post: (reply: SealingReply, transfer: ArrayBuffer[]) => void,
) {
  await ready()
  for (let at = 0; at < length; at += SLICE_BYTES) {
    const slice = piece.subarray(at, Math.min(at + SLICE_BYTES, length))
    // The keystream counts from the start of the whole text: in a piece at 1048576 the second
    // slice is ciphered at 1114112.
    applyKeystream(slice, offset + at, key, nonce)
  }
  post({ id, piece }, [piece.buffer])
}
