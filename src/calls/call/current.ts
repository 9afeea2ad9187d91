// The one call of this computer: what screens read of it, and what only its own steps need to know.
import type { StoreApi } from 'zustand/vanilla'

import type { Matter } from '../../lib/work/matter.ts'
import type { Messenger } from '../../messaging/index.ts'
import {
  noCall,
  type AudioCall,
  type AudioCallParticipant,
  type CallPhase,
  type CallStatusState,
} from '../types.ts'
import type { Switches } from './joined.ts'

const FINAL: readonly string[] = ['declined', 'missed', 'ended', 'failed']
export const isFinal = ({ status }: AudioCall) => FINAL.includes(status)

export type Current = ReturnType<typeof createCurrent>

export function createCurrent({
  store,
  userId,
  messenger,
  signedIn,
}: {
  store: StoreApi<CallStatusState>
  userId: string
  messenger: Pick<Messenger, 'store' | 'getConversation'>
  /** Holds while this person is signed in. */
  signedIn: Matter
}) {
  const flags = { joinedHere: false, ending: false }

  function set(patch: Partial<CallStatusState>) {
    if (signedIn.current) store.setState(patch)
  }

  /** Whom the call is with, as the list of chats knows them: right after a start it may not be there yet. */
  function lookUp(call: AudioCall) {
    const conversation = messenger.getConversation(call.conversationId) ?? null
    const peer = (!call.isGroup && conversation?.members?.find(({ id }) => id !== userId)) || null
    const known = store.getState()
    if (conversation !== known.conversation || peer !== known.peer) set({ conversation, peer })
  }
  const stopLooking = messenger.store.subscribe(({ conversations }, before) => {
    const { call } = store.getState()
    if (call && conversations !== before.conversations) lookUp(call)
  })

  return {
    userId,
    flags,
    set,
    read: store.getState,
    call: () => store.getState().call,

    /** Makes a call the present one. Everything begins anew, also what was set for the call before. */
    begin(
      call: AudioCall,
      phase: CallPhase,
      {
        joined,
        participants = [],
        switches,
      }: { joined: boolean; participants?: readonly AudioCallParticipant[]; switches?: Partial<Switches> },
    ) {
      Object.assign(flags, { joinedHere: joined, ending: false })
      const video = call.mediaKind === 'video'
      set({ ...noCall, call, phase, participants, speaker: video, cameraEnabled: video, ...switches })
      lookUp(call)
    },
    clear() {
      Object.assign(flags, { joinedHere: false, ending: false })
      set(noCall)
    },

    ownPlace: (participants: readonly AudioCallParticipant[]) =>
      participants.find((participant) => participant.userId === userId),
    /** Holds while this call is the present one and nobody ends it. */
    matter: ({ id }: AudioCall) =>
      signedIn.and(() => store.getState().call?.id === id && !flags.ending, 'CALL_CANCELLED'),
    observe: store.subscribe,
    stop: stopLooking,
  }
}
