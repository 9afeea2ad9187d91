// What another member's computer sent: read field by field before the browser sees it.
import type { IceCandidatePayload, SessionDescriptionPayload } from '../types.ts'

type Fields = Record<string, unknown>

/** Sound and pictures take two parts, and ways come by themselves. Over hundreds a browser thinks for seconds, while every call waits. */
const isFlood = (sdp: string) =>
  sdp.split(/^m=/m).length > 1 + 8 || sdp.split(/^a=candidate:/m).length > 1 + 100

export function readDescription(payload: unknown): SessionDescriptionPayload {
  const { type, sdp } = (payload ?? {}) as Fields
  if (typeof type !== 'string' || typeof sdp !== 'string' || isFlood(sdp))
    throw new Error('Некорректные данные звонка')
  return { type: type as SessionDescriptionPayload['type'], sdp }
}

export function readCandidate(payload: unknown): IceCandidatePayload {
  const { candidate, sdpMid, sdpMLineIndex, usernameFragment } = (payload ?? {}) as Fields
  if (typeof candidate !== 'string') throw new Error('Некорректный ICE-кандидат')
  return {
    candidate,
    ...(typeof sdpMid === 'string' && { sdpMid }),
    ...(typeof sdpMLineIndex === 'number' && { sdpMLineIndex }),
    ...(typeof usernameFragment === 'string' && { usernameFragment }),
  }
}
