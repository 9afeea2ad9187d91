import { inBackground } from '../../lib/work/matter.ts'
import type { Notices } from '../../page/notices/index.ts'
import { withRequestDeadline } from '../../service/deadlines.ts'
import { codeOf } from '../../service/errors.ts'
import { errorText } from '../../ui/errorText.ts'
import type { CallTones } from '../media/types.ts'
import type { CallMesh } from '../mesh/types.ts'
import type { CallService } from '../service/index.ts'
import type { AudioCall } from '../types.ts'
import type { Current } from './current.ts'
import type { Ending } from './ending.ts'
import type { Permit } from './session.ts'

const MEDIA_DEADLINE_MS = 12_000

export function createAnswering({
  current,
  mesh,
  service,
  tones,
  notices,
  ending,
  permit,
  rememberJoined,
}: {
  current: Current
  mesh: CallMesh
  service: CallService
  tones: CallTones
  notices: Pick<Notices, 'dismissCall'>
  ending: Ending
  permit: Permit
  rememberJoined: (callId: string) => Promise<void>
}) {
  const accepting = new Set<string>()

  /** Whether this call can still be answered here. Says so on the screen when that can't be known. */
  async function stillRings(call: AudioCall): Promise<boolean> {
    const matter = current.matter(call)
    try {
      await permit(call.mediaKind)
    } catch (error) {
      const text = errorText(error, 'Не удалось запросить разрешения для звонка')
      if (matter.current) current.set({ error: text })
      return false
    }
    if (!matter.current) return false
    const participants = await service.getAudioCallParticipants(call.id).catch(() => null)
    if (!matter.current) return false
    if (!participants) {
      current.set({ error: 'Не удалось проверить состояние звонка. Проверьте соединение и повторите' })
      return false
    }
    const place = current.ownPlace(participants)?.status
    if (place === 'joined' && !current.flags.joinedHere) ending.endAnsweredElsewhere(call.id)
    return place === 'invited'
  }

  /** An answer can arrive although nobody hears that it did. */
  async function answer(call: AudioCall): Promise<AudioCall> {
    try {
      return await service.answerAudioCall(call.id, true)
    } catch (error) {
      const participants = await service.getAudioCallParticipants(call.id).catch(() => [])
      if (current.ownPlace(participants)?.status !== 'joined') throw error
      if (codeOf(error)) ending.endAnsweredElsewhere(call.id) // another computer was faster
      return (await service.getAudioCall(call.id)) ?? call
    }
  }

  async function accept(call: AudioCall) {
    const matter = current.matter(call)
    current.flags.joinedHere = true
    // The others wait for these two; what the window shows comes after them.
    const asked = answer(call)
    const media = withRequestDeadline(
      () => mesh.openCallMedia(call),
      MEDIA_DEADLINE_MS,
      'Не удалось подготовить звонок',
    )
    inBackground(media.then(mesh.answerPendingOffers)) // the offers of others don't wait for the service's answer
    current.set({ error: null, minimized: false, phase: 'connecting' })
    tones.stopCallTones()
    notices.dismissCall(call.id)

    let answered = false
    try {
      const row = await matter.still(asked)
      answered = true
      inBackground(rememberJoined(call.id))
      current.set({ call: row })
      await matter.still(media)
      await mesh.answerPendingOffers()
    } catch (error) {
      if (!matter.current) return
      const text = errorText(error, 'Не удалось принять звонок')
      if (answered) {
        void ending.leave(call)
        return ending.endCallLocally(text)
      }
      current.flags.joinedHere = false
      await mesh.closeCallMedia()
      if (!matter.current) return
      current.set({ error: text, phase: 'incoming' })
      inBackground(tones.startIncomingCallRingtone())
    }
  }

  return {
    async acceptCall() {
      const call = current.call()
      if (!call || current.read().phase !== 'incoming' || accepting.has(call.id)) return
      accepting.add(call.id)
      try {
        if (await stillRings(call)) await accept(call)
      } finally {
        accepting.delete(call.id)
      }
    },
  }
}
