import type { AudioCallSignal } from '../types.ts'
import type { Present } from './present.ts'
import type { CallOfMesh, ServiceOfMesh } from './types.ts'

const PAUSES_MS = [300, 1000, 3000, 5000]

export type Send = (peer: string, signal: Pick<AudioCallSignal, 'kind' | 'payload'>) => Promise<void>

/** A signal that doesn't arrive can keep two people apart for the whole call: it is sent again for some seconds. */
export function createSending(call: CallOfMesh, service: ServiceOfMesh, present: Present): Send {
  return async (peer, signal) => {
    const callId = call.current()?.id
    const senderId = call.userId()
    const matter = present.matter(callId)
    for (const pause of [...PAUSES_MS, null]) {
      matter.check()
      if (!callId || !senderId) return
      try {
        return await service.sendAudioCallSignal({ callId, senderId, targetUserId: peer, ...signal })
      } catch (error) {
        if (pause === null) throw error
        await new Promise((resolve) => setTimeout(resolve, pause))
      }
    }
  }
}
