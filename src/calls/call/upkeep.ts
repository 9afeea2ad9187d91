// What goes on by itself while there is a call.
import { every } from '../../lib/work/every.ts'
import { inBackground } from '../../lib/work/matter.ts'
import type { AudioCall, CallStatusState } from '../types.ts'
import type { Current } from './current.ts'
import type { Ending } from './ending.ts'
import type { CallMesh } from '../mesh/types.ts'
import type { Sound } from '../../media/sound.ts'
import type { CallService } from '../service/index.ts'

const RINGS_MS = 50_000
const SHORTEST_RING_MS = 250
/** As long as somebody who was lost has for coming back: whoever called may be gone when the other answers. */
const CONNECTS_MS = 30_000
const HEARTBEAT_MS = 15_000

type Clock = { now(): number; adjust(conversationId: string): Promise<void> }

/** Runs something for as long as a state of the present call lasts; the answer ends it. */
function during(
  current: Current,
  holds: (state: CallStatusState) => boolean,
  run: (call: AudioCall) => () => void,
): () => void {
  let running: { callId: string; end: () => void } | null = null
  let isLooking = false
  function look() {
    if (isLooking) return // what begins or ends may itself change the state: the loop sees it
    isLooking = true
    while (true) {
      const state = current.read()
      const call = holds(state) ? state.call : null
      if (running?.callId === call?.id) break
      running?.end()
      running = call && { callId: call.id, end: run(call) }
    }
    isLooking = false
  }
  const stop = current.observe(look)
  return () => {
    stop()
    running?.end()
  }
}

/** Begins it all; the answer ends it. */
export function startUpkeep({
  current,
  service,
  ending,
  clock,
  sound,
  touchPresence,
  follow,
}: {
  current: Current
  service: CallService
  ending: Ending
  /** The service's time: the clock of this computer may be minutes away. */
  clock: Clock
  sound: Sound
  /** Somebody who talks is there, whether they touch anything or not. */
  touchPresence: () => Promise<void>
  /** Hears what the others of a call say to this computer. */
  follow: CallMesh['follow']
}) {
  /** Nobody answers any more. */
  function ringOut() {
    const { call, phase } = current.read()
    if (!call) return
    if (phase === 'incoming') {
      void ending.decline(call) // the service knows how long it rang, and counts it as missed
      void ending.endCallLocally()
    } else {
      void ending.leave(call)
      void ending.endCallLocally('Нет ответа')
    }
  }

  function ring({ conversationId, createdAt }: AudioCall) {
    let timer: ReturnType<typeof setTimeout> | undefined
    let isOver = false
    const rung = async () => {
      await clock.adjust(conversationId).catch(() => {})
      if (isOver) return
      const elapsed = Math.max(0, clock.now() - Date.parse(createdAt))
      timer = setTimeout(ringOut, Math.max(SHORTEST_RING_MS, RINGS_MS - elapsed))
    }
    void rung()
    return () => {
      isOver = true
      clearTimeout(timer)
    }
  }

  function connect(call: AudioCall) {
    const timer = setTimeout(() => {
      void ending.leave(call)
      void ending.endCallLocally('Связь прервалась')
    }, CONNECTS_MS)
    return () => clearTimeout(timer)
  }

  function talk({ id }: AudioCall) {
    const began = clock.now()
    const tick = () => {
      const answeredAt = current.call()?.answeredAt
      const since = answeredAt ? Date.parse(answeredAt) : began
      current.set({ durationSeconds: Math.max(0, Math.floor((clock.now() - since) / 1000)) })
    }
    const beat = () => {
      inBackground(service.heartbeatAudioCall(id))
      inBackground(touchPresence())
    }
    tick()
    beat()
    const ends = [every(1000, tick), every(HEARTBEAT_MS, beat)]
    return () => {
      for (const end of ends) end()
      current.set({ durationSeconds: 0 })
    }
  }

  const isRinging = ({ call, phase }: CallStatusState) =>
    phase === 'incoming' || (phase === 'calling' && call?.status === 'ringing')

  const ends = [
    during(current, isRinging, ring),
    during(current, ({ call, phase }) => phase === 'connecting' && !call?.isGroup, connect),
    during(current, ({ phase }) => phase === 'active', talk),
    // From the ring on nothing else is heard.
    during(
      current,
      ({ phase }) => phase !== 'ended',
      () => sound.take(() => {}),
    ),
    during(current, ({ phase }) => phase !== 'ended', follow),
  ]
  return () => ends.forEach((end) => end())
}
