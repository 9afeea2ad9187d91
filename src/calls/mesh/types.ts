// Where the call (who rings, who is in) and its mesh (who is connected to whom) meet.
import type { StoreApi } from 'zustand/vanilla'

import type { CallMediaSession, CallTones, OpenCallMediaSession } from '../media/types.ts'
import type { CallService } from '../service/index.ts'
import type { AudioCall, AudioCallParticipant, CallStatusState } from '../types.ts'

/** What the mesh is handed of the call. */
export type CallOfMesh = {
  store: StoreApi<CallStatusState>
  userId: () => string | null
  /** The present call, read at once; null when there is none. */
  current: () => AudioCall | null
  /** This computer takes part: it started, accepted or rejoined the call. */
  joinedHere: () => boolean
  /** It is being ended here: nothing new begins. */
  ending: () => boolean
  applyCallUpdate: (call: AudioCall) => void
  endCallLocally: (reason?: string) => Promise<void>
  endAnsweredElsewhere: (callId: string) => void
}

export type ServiceOfMesh = Pick<
  CallService,
  | 'getCallIceServers'
  | 'getAudioCall'
  | 'getAudioCallParticipants'
  | 'getAudioCallSignals'
  | 'sendAudioCallSignal'
  | 'endAudioCall'
  | 'watchSignals'
  | 'watchParticipants'
>

export type CallMesh = {
  /** The open session; callers at the same time share its opening. */
  openCallMedia(call: AudioCall): Promise<CallMediaSession>
  /** Never fails. */
  closeCallMedia(): Promise<void>
  /** Forgets whom this computer was connected to. */
  resetCallMesh(): void
  offerToPeer(call: AudioCall, peer: string): Promise<void>
  applyCallParticipants(call: AudioCall, participants: readonly AudioCallParticipant[]): Promise<void>
  /** Done when those of the present call are known. */
  refreshCallParticipants(): Promise<void>
  answerPendingOffers(): Promise<void>
  settleConnectedAudio(): Promise<void>
  scheduleAudioRouteRestore(): void
  /** Listens and polls while a call is current; the answer ends it. */
  follow(call: AudioCall): () => void
  session(): CallMediaSession | null
}

/** `createCallMesh` in `mesh/index.ts`: made once for each signed-in person. */
export type CreateCallMesh = (needs: {
  call: CallOfMesh
  service: ServiceOfMesh
  openMedia: OpenCallMediaSession
  tones: CallTones
}) => CallMesh
