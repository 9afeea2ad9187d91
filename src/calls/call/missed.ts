import type { Translate } from '../../i18n/index.ts'
import type { Matter } from '../../lib/work/matter.ts'
import type { Notices } from '../../page/notices/index.ts'
import type { CallService } from '../service/index.ts'
import type { AudioCall } from '../types.ts'
import type { Current } from './current.ts'

/** The same call is told of several times, and long after it is over. */
const REMEMBERED = 200

export type Missed = ReturnType<typeof createMissed>

/** One notice for each call that nobody here took or refused. */
export function createMissed({
  current,
  service,
  notices,
  signedIn,
  t,
}: {
  current: Current
  service: CallService
  notices: Pick<Notices, 'callMissed'>
  signedIn: Matter
  t: Translate
}) {
  const considered = new Set<string>()

  async function tell(call: AudioCall) {
    const participants = await signedIn.still(service.getAudioCallParticipants(call.id))
    const place = current.ownPlace(participants)
    if (!place || place.joinedAt || place.status === 'declined') return
    await notices.callMissed({
      callId: call.id,
      conversationId: call.conversationId,
      body: t(call.mediaKind === 'video' ? 'callHistory.missedVideo' : 'callHistory.missed'),
      isCurrent: () => signedIn.current,
    })
  }

  return {
    async consider(call: AudioCall) {
      if (call.callerId === current.userId || considered.has(call.id)) return
      considered.add(call.id)
      if (considered.size > REMEMBERED) considered.delete(considered.values().next().value!)
      try {
        await tell(call)
      } catch {
        considered.delete(call.id) // the next row of this call tries again
      }
    },
  }
}
