import { inBackground } from '../../lib/work/matter.ts'
import type { Notices } from '../../page/notices/index.ts'
import { codeOf, isPassing } from '../../service/errors.ts'
import type { CallMesh } from '../mesh/types.ts'
import type { CallService } from '../service/index.ts'
import type { AudioCall } from '../types.ts'
import { isFinal, type Current } from './current.ts'

/** How long people see that the call is over, and why. */
const WITH_REASON_MS = 2200
const WITHOUT_REASON_MS = 1100
/** A goodbye that didn't get through leaves the others ringing, or talking to nobody. */
const GOODBYE_PAUSES_MS = [500, 2000, 5000]
/** By then the service has noticed by itself that nobody is there any more. */
const GOODBYES_END_MS = 90_000

export type Ending = ReturnType<typeof createEnding>

export function createEnding({
  current,
  mesh,
  service,
  notices,
  forgetJoined,
  idle,
}: {
  current: Current
  mesh: CallMesh
  service: CallService
  notices: Pick<Notices, 'dismissCall'>
  forgetJoined: (callId: string) => Promise<void>
  /** Told each time there is no call any more. */
  idle: () => void
}) {
  /** Calls that were left here: the service may still say for a moment that they ring. */
  const left = new Set<string>()
  const goodbyes = new Set<Promise<unknown>>()
  let toIdle: ReturnType<typeof setTimeout> | undefined
  let stopped = false

  function resetToIdle() {
    clearTimeout(toIdle)
    current.clear()
    notices.dismissCall()
    mesh.resetCallMesh()
    idle()
  }

  async function endCallLocally(reason?: string) {
    const call = current.call()
    if (!call || current.flags.ending) return
    current.flags.ending = true
    left.add(call.id)
    inBackground(forgetJoined(call.id))
    notices.dismissCall(call.id)
    current.set({ phase: 'ended', error: reason ?? null })
    clearTimeout(toIdle)
    toIdle = setTimeout(resetToIdle, reason ? WITH_REASON_MS : WITHOUT_REASON_MS)
    await mesh.closeCallMedia()
  }

  /** Tells the service, and through it all the others. Never fails; a refusal is an answer, too. */
  async function untilHeard(tell: () => Promise<AudioCall | null>) {
    const began = performance.now()
    for (let tries = 0; !stopped && performance.now() - began < GOODBYES_END_MS; tries += 1) {
      try {
        const row = await tell()
        if (row && isFinal(row)) inBackground(service.requestCallEndedPush(row))
        return
      } catch (error) {
        if (codeOf(error) && !isPassing(error)) return
        const pause = GOODBYE_PAUSES_MS[tries] ?? GOODBYE_PAUSES_MS.at(-1)
        await new Promise((resolve) => setTimeout(resolve, pause))
      }
    }
  }
  async function sayGoodbye(tell: () => Promise<AudioCall | null>) {
    const telling = untilHeard(tell)
    goodbyes.add(telling)
    await telling
    goodbyes.delete(telling)
  }

  const leave = (call: AudioCall) => sayGoodbye(() => service.endAudioCall(call.id))
  const decline = (call: AudioCall) => sayGoodbye(() => service.answerAudioCall(call.id, false))

  return {
    endCallLocally,
    sayGoodbye,
    leave,
    decline,
    wasLeft: (callId: string) => left.has(callId),

    endAnsweredElsewhere(callId: string) {
      if (current.call()?.id === callId) void endCallLocally('Звонок принят на другом устройстве')
    },

    async hangUp() {
      const call = current.call()
      if (!call || current.flags.ending) return
      void leave(call)
      await endCallLocally()
    },
    async declineCall() {
      const call = current.call()
      if (!call || current.flags.ending) return
      void (current.flags.joinedHere ? leave(call) : decline(call))
      await endCallLocally()
    },

    /** When the service knows of every call that was left. */
    allSaid: () => Promise.all(goodbyes),
    stop() {
      stopped = true
      clearTimeout(toIdle)
    },
  }
}
