// The records of calls, and what a call's state looks like to the screens.
import type { Conversation, Profile } from '../messaging/index.ts'

export type CallMediaKind = 'audio' | 'video'
/** The last four are final. */
export type CallStatus = 'ringing' | 'active' | 'declined' | 'missed' | 'ended' | 'failed'

export type AudioCall = {
  id: string
  conversationId: string
  callerId: string
  /** Absent in a group call. */
  calleeId?: string | undefined
  isGroup: boolean
  mediaKind: CallMediaKind
  status: CallStatus
  createdAt: string
  answeredAt?: string | undefined
  endedAt?: string | undefined
  lastHeartbeatAt: string
}

export type AudioCallParticipant = {
  callId: string
  userId: string
  status: 'invited' | 'joined' | 'left' | 'declined' | 'missed'
  joinedAt?: string | undefined
  leftAt?: string | undefined
  lastHeartbeatAt: string
}

export type SessionDescriptionPayload = {
  type: 'offer' | 'answer'
  sdp: string
  /** Which offer an answer belongs to, by that offer's ICE user name: after a reload old answers still lie there. */
  answers?: string
}
export type IceCandidatePayload = {
  candidate: string
  sdpMid?: string | null
  sdpMLineIndex?: number | null
  usernameFragment?: string | null
}

/** One offer, answer or candidate on its way between two members. */
export type AudioCallSignal = {
  /** Rises with every insert. */
  id: number
  callId: string
  senderId: string
  targetUserId?: string | undefined
  createdAt: string
} & (
  | { kind: 'offer' | 'answer'; payload: SessionDescriptionPayload }
  | { kind: 'ice'; payload: IceCandidatePayload }
)

export type IceServer = { urls: string[]; username?: string; credential?: string }

export type CallPhase = 'idle' | 'incoming' | 'calling' | 'connecting' | 'active' | 'ended'

/** The one call of this computer, as screens read it. */
export type CallStatusState = {
  call: AudioCall | null
  phase: CallPhase
  /** The other person of a direct call. */
  peer: Profile | null
  conversation: Conversation | null
  participants: readonly AudioCallParticipant[]
  /** A notice, or why the call ended. */
  error: string | null
  muted: boolean
  speaker: boolean
  cameraEnabled: boolean
  /** Keys of streams; see `media/streams.ts`. */
  localVideoStreamURL: string | null
  remoteVideoStreams: Readonly<Record<string, string>>
  /** Since it was answered. */
  durationSeconds: number
  minimized: boolean
}

export type CallActions = {
  /** This page can capture sound and reach others directly. */
  nativeCallsAvailable: boolean
  /** Fails with a sentence for people. */
  startCall(conversationId: string, mediaKind?: CallMediaKind): Promise<void>
  /** These never fail: what goes wrong stands in `error`. */
  acceptCall(): Promise<void>
  declineCall(): Promise<void>
  hangUp(): Promise<void>
  minimizeCall(): void
  restoreCall(): void
  restoreCallAudio(): void
  toggleMuted(): void
  toggleSpeaker(): void
  toggleCamera(): void
  switchCamera(): void
}

export type CallState = CallStatusState & CallActions

export const noCall: CallStatusState = {
  call: null,
  phase: 'idle',
  peer: null,
  conversation: null,
  participants: [],
  error: null,
  muted: false,
  speaker: false,
  cameraEnabled: false,
  localVideoStreamURL: null,
  remoteVideoStreams: {},
  durationSeconds: 0,
  minimized: false,
}
