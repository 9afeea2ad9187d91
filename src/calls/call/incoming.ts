// Who calls. The service tells of it as it happens; what happened while nobody listened is asked for afterwards.
import type { Translate } from '../../i18n/index.ts'
import { inBackground } from '../../lib/work/matter.ts'
import type { Notices } from '../../page/notices/index.ts'
import type { CallTones } from '../media/types.ts'
import type { CallMesh } from '../mesh/types.ts'
import type { CallService } from '../service/index.ts'
import type { AudioCall, AudioCallParticipant } from '../types.ts'
import { isFinal, type Current } from './current.ts'
import type { Ending } from './ending.ts'
import type { Missed } from './missed.ts'

const REASONS: Partial<Record<AudioCall['status'], string>> = {
  declined: 'Звонок отклонён',
  missed: 'Нет ответа',
}

export function createIncoming({
  current,
  mesh,
  service,
  tones,
  notices,
  ending,
  missed,
  whenAsked,
  rejoin,
  t,
}: {
  current: Current
  mesh: CallMesh
  service: CallService
  tones: CallTones
  notices: Pick<Notices, 'callArrived' | 'dismissCall'>
  ending: Ending
  missed: Missed
  /** A call of one's own that is on its way to the service comes first. */
  whenAsked: () => Promise<void>
  /** Goes on with a call that this computer was in before the page was loaded anew. */
  rejoin: (call: AudioCall, participants: readonly AudioCallParticipant[]) => Promise<void>
  t: Translate
}) {
  const declining = new Set<string>()

  function announce(call: AudioCall) {
    const { conversation } = current.read()
    const caller = conversation?.members?.find(({ id }) => id === call.callerId)
    const video = call.mediaKind === 'video'
    const body = call.isGroup
      ? t(video ? 'call.incomingGroupVideo' : 'call.incomingGroup')
      : t(video ? 'call.incomingVideo' : 'call.incoming')
    const title = caller?.displayName ?? conversation?.title ?? ''
    inBackground(notices.callArrived({ callId: call.id, title, body }))
  }

  async function declineAsBusy(call: AudioCall) {
    if (declining.has(call.id)) return
    declining.add(call.id)
    notices.dismissCall(call.id)
    await ending.decline(call)
  }

  /** What looks like a second call may be the first one's end that was told later. */
  async function isBusy(running: AudioCall): Promise<boolean> {
    const row = await service.getAudioCall(running.id).catch(() => running)
    if (row && !isFinal(row)) return current.call()?.id === running.id && !current.flags.ending
    if (row) applyCallUpdate(row)
    return false
  }

  async function present(call: AudioCall, known?: readonly AudioCallParticipant[]) {
    if (call.callerId === current.userId || isFinal(call) || ending.wasLeft(call.id)) return
    const participants = known ?? (await service.getAudioCallParticipants(call.id).catch(() => []))
    if (current.ownPlace(participants)?.status !== 'invited') return
    await whenAsked()
    if (current.flags.ending) return // it waits until the last call is off the screen, and rings with the next look
    const running = current.call()
    if (running?.id === call.id) return current.set({ participants })
    if (running) {
      if (await isBusy(running)) await declineAsBusy(call)
      return
    }
    mesh.resetCallMesh()
    current.begin(call, 'incoming', { joined: false, participants })
    inBackground(tones.startIncomingCallRingtone())
    inBackground(service.getCallIceServers()) // whoever answers shouldn't wait for them
    announce(call)
  }

  /** Every row of a call that arrives, from wherever. */
  function applyCallUpdate(call: AudioCall) {
    if (isFinal(call)) inBackground(missed.consider(call))
    if (current.flags.ending) return
    const held = current.call()
    if (!held) return inBackground(present(call))
    if (held.id !== call.id) return
    if (held.status === 'active' && call.status === 'ringing') return // read before, arrived after
    current.set({ call })
    if (isFinal(call)) return void ending.endCallLocally(REASONS[call.status])
    if (call.status === 'active') becomeActive(call, held.status !== 'active')
  }

  function becomeActive(call: AudioCall, isNews: boolean) {
    if (current.flags.joinedHere) {
      notices.dismissCall(call.id)
      if (isNews) inBackground(mesh.settleConnectedAudio())
      if (current.read().phase !== 'active') current.set({ phase: 'connecting' })
    } else if (current.ownPlace(current.read().participants)?.status === 'joined') {
      ending.endAnsweredElsewhere(call.id)
    }
  }

  /** The service has taken this person out. The call's own row, which may come later, says why. */
  async function leftByService() {
    const call = current.call()
    if (!call) return
    const matter = current.matter(call)
    const row = await service.getAudioCall(call.id).catch(() => null)
    if (!matter.current) return
    if (row && isFinal(row)) applyCallUpdate(row)
    else await ending.endCallLocally()
  }

  /** This person's own place in a call has changed, maybe through another of their computers. */
  async function ownPlaceChanged({ callId, status }: AudioCallParticipant) {
    const call = current.call()
    if (callId !== call?.id) {
      if (status !== 'missed' && status !== 'invited') return
      const row = await service.getAudioCall(callId)
      if (row) await (status === 'missed' ? missed.consider(row) : present(row))
    } else if (status === 'left' || status === 'declined' || status === 'missed') {
      await leftByService()
    } else if (status === 'joined' && !current.flags.joinedHere) {
      ending.endAnsweredElsewhere(callId)
    } else {
      await mesh.refreshCallParticipants()
    }
  }

  /** Also finds what the feed didn't tell: it knows nothing of the time before it began. */
  async function lookForOpenCall() {
    if (current.call()) return
    const call = await service.getOpenAudioCall()
    if (!call || current.call()) return
    const participants = await service.getAudioCallParticipants(call.id)
    const place = current.ownPlace(participants)?.status
    if (place === 'invited') await present(call, participants)
    else if (place === 'joined' && !ending.wasLeft(call.id)) await rejoin(call, participants)
  }

  return {
    applyCallUpdate,
    leftByService,
    lookForOpenCall: () => inBackground(lookForOpenCall()),
    watch: () =>
      service.watchCalls(current.userId, {
        call: applyCallUpdate,
        ownParticipant: (place) => inBackground(ownPlaceChanged(place)),
        subscribed: () => inBackground(lookForOpenCall()),
      }),
  }
}
