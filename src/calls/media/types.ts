import type { CallMediaKind, IceCandidatePayload, IceServer, SessionDescriptionPayload } from '../types.ts'

export type CallMediaSessionOptions = {
  iceServers: readonly IceServer[]
  mediaKind: CallMediaKind
  /** This person called: the ringback goes on until somebody answers. */
  outgoing: boolean
  /** Asked after every wait: a session that nobody wants any more ends itself with "CALL_CANCELLED". */
  isCurrent: () => boolean
  onIceCandidate: (peer: string, candidate: IceCandidatePayload) => void
  onConnectionState: (peer: string, state: RTCPeerConnectionState) => void
  onLocalVideoStream: (key: string | null) => void
  onRemoteVideoStream: (peer: string, key: string | null) => void
}

/** Microphone, camera, and one connection to each other member. A peer is a member's user id. */
export type CallMediaSession = {
  createOffer(peer: string): Promise<SessionDescriptionPayload>
  restartIce(peer: string): Promise<SessionDescriptionPayload>
  acceptOffer(peer: string, offer: SessionDescriptionPayload): Promise<SessionDescriptionPayload>
  acceptAnswer(peer: string, answer: SessionDescriptionPayload): Promise<void>
  addIceCandidate(peer: string, candidate: IceCandidatePayload): Promise<void>
  removePeer(peer: string): void
  setMuted(muted: boolean): void
  setCameraEnabled(enabled: boolean): void
  restoreAudioRoute(): Promise<void>
  close(): Promise<void>
}

/** Tests hand in one made of plain data. */
export type OpenCallMediaSession = (options: CallMediaSessionOptions) => Promise<CallMediaSession>

/** One ring for the whole page. */
export type CallTones = {
  startIncomingCallRingtone(): Promise<void>
  startOutgoingCallRingback(): Promise<void>
  stopCallTones(): void
}
