import { inBackground, type Matter } from '../../lib/work/matter.ts'
import type { Messenger } from '../../messaging/index.ts'
import { codeOf } from '../../service/errors.ts'
import { errorText } from '../../ui/errorText.ts'
import type { CallTones } from '../media/types.ts'
import type { CallMesh } from '../mesh/types.ts'
import type { CallService } from '../service/index.ts'
import type { AudioCall, CallMediaKind } from '../types.ts'
import type { Current } from './current.ts'
import type { Ending } from './ending.ts'
import type { Permit } from './session.ts'

const OTHER_CALL_FIRST = 'Сначала завершите текущий звонок'

export function createStarting({
  current,
  mesh,
  service,
  tones,
  messenger,
  ending,
  permit,
  signedIn,
  rememberJoined,
}: {
  current: Current
  mesh: CallMesh
  service: CallService
  tones: CallTones
  messenger: Pick<Messenger, 'getConversation'>
  ending: Ending
  permit: Permit
  signedIn: Matter
  rememberJoined: (callId: string) => Promise<void>
}) {
  let starting = false
  let asking: Promise<AudioCall> | null = null

  async function startCall(conversationId: string, mediaKind: CallMediaKind = 'audio') {
    if (current.call() || starting) throw new Error(OTHER_CALL_FIRST)
    if (!messenger.getConversation(conversationId)) throw new Error('Чат не найден')
    starting = true
    try {
      await permit(mediaKind)
      if (!signedIn.current) return // nor may the next person call in this one's name
      if (current.call()) throw new Error(OTHER_CALL_FIRST)
      asking = ask(conversationId, mediaKind)
      await reach(await asking.finally(() => (asking = null)))
    } finally {
      starting = false
    }
  }

  async function ask(conversationId: string, mediaKind: CallMediaKind): Promise<AudioCall> {
    mesh.resetCallMesh()
    inBackground(tones.startOutgoingCallRingback())
    try {
      const call = await service.startCall(conversationId, mediaKind)
      current.begin(call, 'calling', { joined: true })
      inBackground(rememberJoined(call.id))
      inBackground(service.requestIncomingCallPush(call))
      return call
    } catch (error) {
      tones.stopCallTones()
      if (!codeOf(error)) void endUnheard(conversationId)
      throw error
    }
  }

  /** Without an answer the call may have begun all the same, and rings for nobody. */
  const endUnheard = (conversationId: string) =>
    ending.sayGoodbye(async () => {
      const call = await service.getOpenAudioCall()
      const isOurs = call?.callerId === current.userId && call.conversationId === conversationId
      // Whoever calls again has left that one already.
      if (!isOurs || asking || call.id === current.call()?.id) return null
      return service.endAudioCall(call.id)
    })

  /** Opens microphone and camera, and offers a connection to whoever is there. */
  async function reach(call: AudioCall) {
    const matter = current.matter(call)
    try {
      await matter.still(mesh.openCallMedia(call))
      if (call.calleeId) await mesh.offerToPeer(call, call.calleeId)
      inBackground(mesh.refreshCallParticipants()) // read again and again while the call lasts
    } catch (error) {
      if (!matter.current) return // hung up meanwhile
      void ending.leave(call)
      await ending.endCallLocally(errorText(error, 'Не удалось начать звонок'))
      throw error
    }
  }

  return {
    startCall,
    /** Whoever calls while the service is being asked waits for its answer: it decides who of the two rings. */
    async whenAsked() {
      await asking?.catch(() => {})
    },
  }
}
