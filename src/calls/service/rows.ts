// Every table and function of the service that calls touch, and how its rows read here: the one place that knows them
// by name.
import type { AudioCall, AudioCallParticipant, AudioCallSignal } from '../types.ts'

export const tables = {
  calls: 'audio_calls',
  participants: 'audio_call_participants',
  signals: 'audio_call_signals',
} as const

/**
 * Called through `client.rpc`; `as const` keeps each name a literal type.
 */
export const functions = {
  startAudio: 'start_audio_call',
  startVideo: 'start_video_call',
  answer: 'answer_audio_call',
  end: 'end_audio_call',
  heartbeat: 'heartbeat_audio_call',
  open: 'get_open_audio_call',
} as const

/** Functions that run beside the database. */
export const edgeFunctions = { iceServers: 'call-ice', push: 'send-call-push' } as const

/**
 * Columns as the database names them. A null is turned into undefined by mapAudioCall, so code
 * beyond the mapping tests for one kind of absence.
 */
export type CallRow = {
  id: string
  conversation_id: string
  caller_id: string
  callee_id: string | null
  media_kind: string | null
  status: AudioCall['status']
  created_at: string
  answered_at: string | null
  ended_at: string | null
  last_heartbeat_at: string
}

export type ParticipantRow = {
  call_id: string
  user_id: string
  status: AudioCallParticipant['status']
  joined_at: string | null
  left_at: string | null
  last_heartbeat_at: string
}

export type SignalRow = {
  /**
   * A number, unlike the other ids: getAudioCallSignals sorts by it.
   */
  id: number
  call_id: string
  sender_id: string
  target_user_id: string | null
  kind: AudioCallSignal['kind']
  payload: unknown
  created_at: string
}

/**
 * Two fields are derived. A call without a callee is a group call, and whatever isn't exactly
 * 'video' reads as audio: a row with `callee_id` null and `media_kind` null becomes a group audio
 * call.
 */
export const mapAudioCall = (row: CallRow): AudioCall => ({
  id: row.id,
  conversationId: row.conversation_id,
  callerId: row.caller_id,
  calleeId: row.callee_id ?? undefined,
  isGroup: !row.callee_id,
  mediaKind: row.media_kind === 'video' ? 'video' : 'audio',
  status: row.status,
  createdAt: row.created_at,
  answeredAt: row.answered_at ?? undefined,
  endedAt: row.ended_at ?? undefined,
  lastHeartbeatAt: row.last_heartbeat_at,
})

/**
 * Both times may be lacking: `joinedAt` and `leftAt` are then undefined, and the other fields pass
 * unchanged.
 */
export const mapAudioCallParticipant = (row: ParticipantRow): AudioCallParticipant => ({
  callId: row.call_id,
  userId: row.user_id,
  status: row.status,
  joinedAt: row.joined_at ?? undefined,
  leftAt: row.left_at ?? undefined,
  lastHeartbeatAt: row.last_heartbeat_at,
})

/**
 * The cast is needed because `payload` is unknown in the row. Nothing here checks that it fits its
 * `kind`, so a reader of signals can't take the type as proof of the shape.
 */
export const mapAudioCallSignal = (row: SignalRow) =>
  ({
    id: row.id,
    callId: row.call_id,
    senderId: row.sender_id,
    targetUserId: row.target_user_id ?? undefined,
    kind: row.kind,
    payload: row.payload,
    createdAt: row.created_at,
  }) as AudioCallSignal
