/*
 * Resumes a call that this computer is remembered to have joined. The remembered state is read
 * first, then the call begins as joined, and only then are media opened, participants applied and
 * pending offers answered. A failure there leaves the call standing with an error text.
 */
import { inBackground } from '../../lib/work/matter.ts'
import { errorText } from '../../ui/errorText.ts'
import type { CallTones } from '../media/types.ts'
import type { CallMesh } from '../mesh/types.ts'
import type { AudioCall, AudioCallParticipant } from '../types.ts'
import { isFinal, type Current } from './current.ts'
import type { Switches } from './joined.ts'

/** Goes on with a call after the page was loaded anew. */
export function createRejoining({
  current,
  mesh,
  tones,
  isRemembered,
  switchesOf,
}: {
  current: Current
  mesh: CallMesh
  tones: CallTones
  isRemembered: (callId: string) => Promise<boolean>
  /** Whoever was muted before must not be heard now. */
  switchesOf: (callId: string) => Promise<Partial<Switches>>
}) {
  return async function rejoin(call: AudioCall, participants: readonly AudioCallParticipant[]) {
    if (isFinal(call) || !(await isRemembered(call.id))) return
    const switches = await switchesOf(call.id)
    // The reads above take time, and a call that began meanwhile must not be replaced.
    if (current.call()) return
    // Only one's own unanswered call goes back to ringing out; any other has to connect.
    const stillRings = call.status === 'ringing' && call.callerId === current.userId
    mesh.resetCallMesh()
    current.begin(call, stillRings ? 'calling' : 'connecting', { joined: true, participants, switches })
    if (stillRings) inBackground(tones.startOutgoingCallRingback())
    const matter = current.matter(call)
    try {
      await matter.still(mesh.openCallMedia(call))
      await mesh.applyCallParticipants(call, participants)
      await mesh.answerPendingOffers()
    } catch (error) {
      // An error of a call that is over must not show up on the next one.
      if (matter.current) current.set({ error: errorText(error, 'Не удалось восстановить звонок') })
    }
  }
}
