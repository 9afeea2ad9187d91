// The service's side of one call, kept in memory, and the weather on the way there.
import type { ServiceOfMesh } from '../mesh/types.ts'
import type { AudioCall, AudioCallParticipant, AudioCallSignal } from '../types.ts'

export type Weather = {
  /** What a request or an event takes. */
  delay: () => number
  /** A request whose answer is lost, before or after it was done. */
  loses: () => boolean
  /** How often an event is told. */
  times: () => number
}

export type Ledger = ReturnType<typeof createLedger>

export function createLedger(people: readonly string[], isGroup: boolean, weather: Weather) {
  const at = new Date().toISOString()
  // Replaced by a new object at each change and never altered in place, so a record handed out
  // earlier keeps its old state.
  let call: AudioCall = {
    id: 'call',
    conversationId: 'chat',
    callerId: people[0],
    ...(!isGroup && { calleeId: people[1] }),
    isGroup,
    mediaKind: 'audio',
    status: 'ringing',
    createdAt: at,
    lastHeartbeatAt: at,
  }
  // The first person is the caller and has joined from the start; the others are invited.
  const status = new Map(people.map((one, index) => [one, index ? 'invited' : 'joined'] as const)) as Map<
    string,
    AudioCallParticipant['status']
  >
  // In the order in which rows became visible, which needn't be the order of their ids.
  const signals: AudioCallSignal[] = []
  let nextId = 0
  const hearSignals = new Set<(signal: AudioCallSignal) => unknown>()
  const hearChanges = new Set<() => unknown>()
  const pause = (ms = weather.delay()) => new Promise<void>((resolve) => setTimeout(resolve, ms))

  function tell(event: () => unknown) {
    // Zero times loses the event, two tell it twice. Each telling draws its own delay, so events
    // can overtake one another.
    for (let times = weather.times(); times > 0; times -= 1) setTimeout(event, weather.delay())
  }
  const changed = () => hearChanges.forEach((hear) => tell(hear))
  const isOver = () => call.status === 'ended'

  /** `isOnline` belongs to the page that asks. */
  function serviceFor(userId: string, isOnline: () => boolean) {
    async function ask<T>(work: () => T | Promise<T>): Promise<T> {
      await pause()
      // Lost on the way there: the work was not done.
      if (!isOnline() || weather.loses()) throw new Error('offline')
      const answer = await work()
      await pause()
      // Lost on the way back: the work was done, though the caller sees the same error. Whoever
      // repeats a request must reckon with its having taken effect already.
      if (!isOnline() || weather.loses()) throw new Error('offline')
      return answer
    }
    const watch = <Hear>(listeners: Set<Hear>, hear: Hear, subscribed: () => void) => {
      // Listening starts at once, while `subscribed` is told after a delay; events can therefore
      // come before it.
      listeners.add(hear)
      setTimeout(subscribed, weather.delay())
      return () => void listeners.delete(hear)
    }
    const service: ServiceOfMesh = {
      getCallIceServers: async () => [],
      getAudioCall: () => ask(() => call),
      getAudioCallParticipants: () =>
        ask(() =>
          people.map((one) => ({
            callId: call.id,
            userId: one,
            status: status.get(one)!,
            lastHeartbeatAt: at,
          })),
        ),
      getAudioCallSignals: () =>
        ask(() =>
          signals
            .filter(({ senderId, targetUserId }) => senderId === userId || targetUserId === userId)
            .toSorted((one, other) => one.id - other.id),
        ),
      sendAudioCallSignal: (signal) =>
        ask(async () => {
          // The id is taken before the pause. Of two signals sent together, 2 may be visible while
          // 1 is still missing, so a reader can't take the highest id seen as proof that it has
          // all lower ones.
          const row = { ...signal, id: (nextId += 1), createdAt: at } as AudioCallSignal
          await pause() // ids are given before others can see the row
          signals.push(row)
          // Every listener hears each row, whoever it is meant for; only `getAudioCallSignals`
          // filters by person.
          for (const hear of hearSignals) tell(() => hear(row))
        }),
      endAudioCall: (callId) =>
        ask(() => {
          status.set(userId, 'left')
          // Counted after the leaver is marked. With three joined in a group, the first to go
          // leaves two and the call goes on; the second leaves one and it ends. A direct call ends
          // with whoever leaves first.
          const isAlone = [...status.values()].filter((one) => one === 'joined').length < 2
          if (!call.isGroup || isAlone) call = { ...call, status: 'ended' }
          changed()
          return callId === call.id ? call : null
        }),
      // `isOnline` is asked when the event arrives. What comes while the page is offline is
      // dropped and not told again.
      watchSignals: (_, on) => watch(hearSignals, (signal) => isOnline() && on.signal(signal), on.subscribed),
      watchParticipants: (_, on) => watch(hearChanges, () => isOnline() && on.changed(), on.subscribed),
    }
    return {
      ...service,
      answerAudioCall: () =>
        ask(() => {
          status.set(userId, 'joined')
          // An answer that comes too late doesn't revive an ended call.
          if (!isOver()) call = { ...call, status: 'active' }
          changed()
          return call
        }),
    }
  }

  return {
    serviceFor,
    isOver,
    // A function, because `call` is reassigned: a plain property would keep the first record.
    call: () => call,
    statusOf: (userId: string) => status.get(userId),
    joined: () => people.filter((one) => status.get(one) === 'joined'),
  }
}
