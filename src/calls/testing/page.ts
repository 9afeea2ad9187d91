/*
 * Runs the real call mesh and media session for one person against the in-memory ledger, with
 * silent tones and with capture and connections handed in. `join` walks through a call: it reads
 * the call, follows it, answers if the person hasn't joined yet, opens media and then applies the
 * participants. The mesh reports back through the `call` object, which shares `current`, `joined`
 * and `ending` with `join`.
 */
import { createStore } from 'zustand/vanilla'

import { createCallMedia, type CallDevices } from '../media/session.ts'
import { createCallMesh } from '../mesh/index.ts'
import type { CallOfMesh } from '../mesh/types.ts'
import { noCall, type AudioCall } from '../types.ts'
import type { Ledger } from './ledger.ts'

const tones = {
  startIncomingCallRingtone: async () => {},
  startOutgoingCallRingback: async () => {},
  stopCallTones() {},
}

/** One loading of somebody's page: it goes on with the call wherever the person stands in it. */
export function openPage({
  userId,
  ledger,
  isOnline,
  capture,
  connect,
}: { userId: string; ledger: Ledger; isOnline: () => boolean } & Pick<CallDevices, 'capture' | 'connect'>) {
  let isGone = false
  let current: AudioCall | null = null
  let joined = false
  let ending = false
  let stopFollowing = () => {}
  const store = createStore(() => noCall)
  // A page that is gone counts as offline, so its late requests fail and events no longer reach
  // it.
  const service = ledger.serviceFor(userId, () => isOnline() && !isGone)

  const call: CallOfMesh = {
    store,
    userId: () => (isGone ? null : userId),
    current: () => (isGone ? null : current),
    joinedHere: () => joined,
    ending: () => ending,
    applyCallUpdate(row) {
      // Once the call is ending, late rows can't replace the current one.
      if (ending) return
      current = row
      if (row.status === 'ended') void call.endCallLocally()
    },
    async endCallLocally(reason) {
      if (ending) return
      // Set before anything else, so a second call that arrives while the media are closing
      // returns at once.
      ending = true
      store.setState({ phase: 'ended', error: reason ?? null })
      stopFollowing()
      await mesh.closeCallMedia()
    },
    endAnsweredElsewhere: () => void call.endCallLocally('elsewhere'),
  }
  const mesh = createCallMesh({
    call,
    service,
    tones,
    openMedia: createCallMedia(
      {
        available: () => true,
        permit: async () => {},
        capture,
        connect,
        inShell: () => true,
      },
      tones,
    ),
  })

  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))
  // Tries again every 500 ms until it succeeds; a page that is gone gives up by throwing. The work
  // may run more than once, since the ledger can lose an answer after doing what was asked.
  async function insist<T>(work: () => Promise<T>): Promise<T> {
    for (;;) {
      try {
        return await work()
      } catch (error) {
        if (isGone) throw error
        await pause(500)
      }
    }
  }

  async function join(patienceMs: number) {
    await pause(500)
    current = ledger.call()
    store.setState({ phase: 'connecting' })
    mesh.resetCallMesh()
    // A person who has joined already, the caller or somebody after a reload, skips the ringing
    // below.
    joined = ledger.statusOf(userId) === 'joined'
    stopFollowing = mesh.follow(current)
    if (!joined) {
      store.setState({ phase: 'incoming' })
      // How long it rings before this person answers.
      await pause(patienceMs)
      joined = true
      // Media start opening while the answer is still on its way. A failure is ignored here
      // because the same call is awaited below.
      void mesh.openCallMedia(current).catch(() => {})
      current = await insist(service.answerAudioCall)
    }
    await mesh.openCallMedia(current)
    // In a direct call the caller makes the offer here; the other side gets to its answer through
    // the pending offers.
    if (!current.isGroup && current.callerId === userId) await mesh.offerToPeer(current, current.calleeId!)
    const participants = await insist(() => service.getAudioCallParticipants(current!.id))
    await mesh.answerPendingOffers()
    await mesh.applyCallParticipants(current, participants)
  }

  return {
    // Errors end here, among them the one `insist` throws after `close`.
    join: (patienceMs: number) => void join(patienceMs).catch(() => {}),
    isOver: () => ending,
    /** It says goodbye to nobody. */
    close() {
      isGone = true
      stopFollowing()
    },
  }
}
