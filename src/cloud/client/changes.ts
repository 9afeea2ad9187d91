import type { CloudMethod, CloudParams, CloudResult } from '../../../supabase/functions/_cloud/contract.ts'
import type { CloudCall } from './client.ts'

/**
 * The changes of one screen. As long as one has not succeeded, asking for the very same again repeats it under its own
 * id, by which the service knows it; anything else, and the same after a success, is a new one.
 */
export function createChanges(call: CloudCall) {
  let pending: { signature: string; id: string } | undefined

  return async function change<M extends CloudMethod>(
    method: M,
    params: CloudParams<M>,
  ): Promise<CloudResult<M>> {
    const signature = JSON.stringify({ method, params })
    if (pending?.signature !== signature) pending = { signature, id: crypto.randomUUID() }
    const result = await call(method, params, pending.id)
    pending = undefined
    return result
  }
}
