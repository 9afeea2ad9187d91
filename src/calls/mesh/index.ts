// Who is connected to whom in the present call: a connection between every two members, agreed on through the service.
import { inBackground } from '../../lib/work/matter.ts'
import { createRun } from '../../lib/work/runs.ts'
import { withRequestDeadline } from '../../service/deadlines.ts'
import { errorText } from '../../ui/errorText.ts'
import { readCandidate } from '../media/payloads.ts'
import type { AudioCall, AudioCallParticipant, AudioCallSignal } from '../types.ts'
import { createAnswers } from './answers.ts'
import { createCandidates } from './candidates.ts'
import { followCall, READ_MS } from './following.ts'
import { createLines } from './lines.ts'
import { createOffers, isOfferer } from './offers.ts'
import { createMedia } from './opening.ts'
import { createPresent } from './present.ts'
import { createRecovery } from './recovery.ts'
import { createSending } from './sending.ts'
import type { CreateCallMesh } from './types.ts'

const AUDIO_ROUTE_MS = 250
const RESTORING = 'Восстанавливаем соединение…'
/**
 * These are statuses of the call itself; those in OUT belong to one participant.
 */
const FINAL = new Set(['declined', 'missed', 'ended', 'failed'])
const OUT = new Set(['left', 'declined', 'missed'])

/**
 * The parts refer to each other through function declarations further down, which exist from the
 * start. The constants among them, such as recovery, may be used only once all the parts are made.
 */
export const createCallMesh: CreateCallMesh = ({ call, service, openMedia, tones }) => {
  const { store } = call
  const present = createPresent(call)
  const lines = createLines(present)
  const send = createSending(call, service, present)
  const media = createMedia({
    call,
    service,
    openMedia,
    tones,
    present,
    // One way less: others remain.
    onIceCandidate: (peer, payload) => inBackground(send(peer, { kind: 'ice', payload })),
    onConnectionState: connectionChanged,
  })
  const candidates = createCandidates((peer, candidate) => {
    const session = media.session()
    if (session) inBackground(session.addIceCandidate(peer, candidate))
  })
  const offers = createOffers({ current: call.current, media, lines, candidates, send })
  const answers = createAnswers({ call, media, lines, candidates, send, hasJoined, failed: answerFailed })
  const recovery = createRecovery({ restart, giveUp })

  const rowOf = (peer: string) => store.getState().participants.find(({ userId }) => userId === peer)
  const offersTo = (current: AudioCall, peer: string) => {
    const userId = call.userId()
    return !!userId && isOfferer(current, userId, peer)
  }

  /** Whoever calls is in from the start, also before the list was read. */
  function hasJoined(peer: string) {
    // A row in the list decides by its status. Without a row only the caller counts as joined, so
    // an offer from anybody else waits until the list names them.
    const row = rowOf(peer)
    return row ? row.status === 'joined' : peer === call.current()?.callerId
  }

  // Ends the connection but leaves the member's newest offer and candidates in place, so a new
  // connection can still come of them. The error is cleared only when this peer was the last one
  // lost; otherwise somebody else is still being restored, or the text has nothing to do with
  // recovery.
  function disconnect(peer: string) {
    offers.forget(peer)
    answers.disconnected(peer)
    candidates.disconnected(peer)
    media.session()?.removePeer(peer)
    const wasAnyLost = recovery.isAnyLost()
    recovery.found(peer)
    if (wasAnyLost && !recovery.isAnyLost()) store.setState({ error: null })
  }

  // With two members lost, the return of the first makes the call active but keeps the restoring
  // text for the second. States such as "connecting" and "closed" change nothing here.
  function connectionChanged(peer: string, state: RTCPeerConnectionState) {
    const current = call.current()
    if (!current || call.ending() || FINAL.has(current.status)) return
    if (state === 'connected') {
      recovery.found(peer)
      store.setState({ phase: 'active', error: recovery.isAnyLost() ? RESTORING : null })
      void settleConnectedAudio()
    } else if (state === 'disconnected' || state === 'failed') {
      recovery.lost(peer, state)
      store.setState({ error: RESTORING })
    }
  }

  const readCall = (id: string) =>
    withRequestDeadline(() => service.getAudioCall(id), READ_MS, 'call_state_timeout')

  // Only the side that offers restarts; the other one returns here. The call is read first,
  // because a lost connection may simply mean that the call is over, and then it ends here instead
  // of being offered again.
  async function restart(peer: string) {
    const current = call.current()
    if (!current || !call.joinedHere() || !offersTo(current, peer)) return
    const matter = present.matter()
    const row = await matter.still(readCall(current.id))
    if (!row || FINAL.has(row.status)) return call.endCallLocally()
    await offers.restart(peer)
  }

  // A group goes on without the lost member. Between two people there is nobody left to talk to,
  // so the whole call ends.
  function giveUp(peer: string) {
    const current = call.current()
    if (!current || call.ending()) return
    if (current.isGroup) disconnect(peer)
    else void endFor('Связь прервалась', current)
  }

  async function endFor(reason: string, { id }: AudioCall) {
    await call.endCallLocally(reason)
    await service.endAudioCall(id).catch(() => {}) // it notices by itself that nobody is there any more
  }

  // The half-made connection goes in every case. Only a call between two people ends over it, and
  // not when the failure is just the cancellation itself.
  async function answerFailed(peer: string, error: unknown) {
    disconnect(peer)
    const current = call.current()
    if (!current || current.isGroup || (error instanceof Error && error.message === 'CALL_CANCELLED')) return
    await endFor(errorText(error, 'Не удалось принять звонок'), current)
  }

  // In a group, one member who can't be reached must not stop the offers to the others, so the
  // failure ends here. Between two people it is passed on, except for a cancellation.
  async function offerToPeer(current: AudioCall, peer: string) {
    if (!call.userId() || peer === call.userId()) return
    try {
      await offers.offer(peer)
    } catch (error) {
      const isCancelled = error instanceof Error && error.message === 'CALL_CANCELLED'
      if (!isCancelled && !current.isGroup) throw error
    }
  }

  /** The service has taken this person out: the call's own row, which may come later, says why. */
  async function takenOut({ id }: AudioCall) {
    const matter = present.matter(id)
    const row = await readCall(id).catch(() => null)
    // Another call may have begun during the read, and this one's result must not end it. A failed
    // read counts as no row, and the call then ends locally.
    if (!matter.current) return
    if (row && FINAL.has(row.status)) call.applyCallUpdate(row)
    else await call.endCallLocally()
  }

  async function applyCallParticipants(current: AudioCall, participants: readonly AudioCallParticipant[]) {
    if (call.current()?.id !== current.id || call.ending()) return
    // Stored before anything below, since rowOf and hasJoined read the list from the store.
    store.setState({ participants })
    const userId = call.userId()
    if (!userId) return
    const own = rowOf(userId)
    if (own && OUT.has(own.status)) return takenOut(current)
    if (!call.joinedHere()) {
      // This person has joined, but not here: the call was answered on another device, so it stops
      // on this one.
      if (own?.status === 'joined') call.endAnsweredElsewhere(current.id)
      return
    }
    const others = participants.filter((participant) => participant.userId !== userId)
    for (const { userId: peer, status } of others) {
      if (!OUT.has(status) || !(offers.has(peer) || answers.has(peer))) continue
      // Marks a waiting offer as done with. If offer 7 was pending, reading 7 again in the next
      // list of signals changes nothing, and only a higher id is answered.
      answers.forget(peer)
      disconnect(peer)
    }
    // Members still being rung are passed over until a later list shows them as joined. Those who
    // offer to us are answered further down.
    const waiting = others.filter(
      ({ userId: peer, status }) => status === 'joined' && offersTo(current, peer),
    )
    await Promise.all(waiting.map(({ userId: peer }) => offerToPeer(current, peer)))
    await answers.answerPending()
  }

  /** One change is told by several events at once: they share a reading. */
  const reading = createRun(async () => {
    const current = call.current()
    if (!current) return
    const participants = await withRequestDeadline(
      () => service.getAudioCallParticipants(current.id),
      READ_MS,
      'call_participants_timeout',
    )
    // The rows are in the store before this reading ends, because an async function runs at once
    // up to its first wait. The offers that follow go on in the background, so a slow one doesn't
    // hold up the next reading.
    inBackground(applyCallParticipants(current, participants))
  })

  // An offer is only noted here and answered by answerPending. Being async, this turns an
  // unreadable payload into a rejection of that one signal.
  async function apply({ id, senderId: peer, ...signal }: AudioCallSignal) {
    if (signal.kind === 'ice') candidates.receive(peer, id, readCandidate(signal.payload))
    else if (signal.kind === 'offer') answers.receive(peer, { id, payload: signal.payload })
    else await offers.receive(peer, id, signal.payload)
  }

  // The signals are handed to apply before answerPending is called, so offers from this very list
  // are already noted when it looks for what to answer.
  async function receive(signals: readonly AudioCallSignal[]) {
    const current = call.current()
    const userId = call.userId()
    if (!current || !userId || call.ending()) return
    const isMember = (peer: string) =>
      peer === current.callerId || peer === current.calleeId || rowOf(peer) !== undefined
    const meant = signals.filter(
      ({ callId, senderId, targetUserId, kind }) =>
        callId === current.id &&
        // Of two people always the same one offers: a second offer would get in the way of the first.
        !(kind === 'offer' && isOfferer(current, userId, senderId)) &&
        senderId !== userId &&
        (!targetUserId || targetUserId === userId) &&
        isMember(senderId),
    )
    // One that can't be applied comes again with the next list, and keeps nobody else from theirs.
    await Promise.allSettled([...meant.map(apply), answers.answerPending()])
  }

  let restoring: ReturnType<typeof setTimeout> | undefined
  function scheduleAudioRouteRestore() {
    clearTimeout(restoring)
    // Taken when the restore is planned, not when it runs, so that it is tied to the call of that
    // moment. Planning again within 250 ms replaces the earlier plan.
    const matter = present.matter()
    restoring = setTimeout(() => {
      const session = media.session()
      if (session && matter.current) inBackground(session.restoreAudioRoute())
    }, AUDIO_ROUTE_MS)
  }

  // Without a session there is nothing to play yet, so it tries once more after a short pause.
  async function settleConnectedAudio() {
    tones.stopCallTones()
    const session = media.session()
    if (session) await session.restoreAudioRoute().catch(() => {})
    else scheduleAudioRouteRestore()
  }

  // Candidates already received are kept, as they may belong to a description still to come. Only
  // resetCallMesh drops those too.
  function forgetConnections() {
    lines.dissolve()
    recovery.forgetAll()
    offers.forgetAll()
    answers.forgetAll()
    candidates.disconnectedAll()
  }

  return {
    session: media.session,
    openCallMedia: media.open,
    async closeCallMedia() {
      present.turnPage()
      clearTimeout(restoring)
      forgetConnections()
      await media.close()
    },
    resetCallMesh() {
      forgetConnections()
      candidates.forgetAll()
      media.forgetOpening()
    },
    offerToPeer,
    applyCallParticipants,
    refreshCallParticipants: reading.fresh,
    answerPendingOffers: answers.answerPending,
    settleConnectedAudio,
    scheduleAudioRouteRestore,
    // Shares its reading of the participants with refreshCallParticipants. The function it returns
    // ends the following.
    follow: (current) =>
      followCall(current, { call, service, present, receive, readParticipants: reading.fresh }),
  }
}
