// What a call is named and how it stands, in the same words on the card and on the small panel.
import type { Translate } from '../../i18n/index.ts'
import type { CallStatusState } from '../types.ts'

const digits = (value: number) => String(value).padStart(2, '0')

/** Minutes go on past the hour: 62:05. */
export const formatCallDuration = (seconds: number) =>
  `${digits(Math.floor(seconds / 60))}:${digits(seconds % 60)}`

export function callTitle({ call, peer, conversation }: CallStatusState, t: Translate): string {
  if (call?.isGroup) return conversation?.title || t('call.groupCall')
  return peer?.displayName || conversation?.title || 'Talvek'
}

export function callKind({ call }: CallStatusState, t: Translate): string {
  if (call?.mediaKind === 'video') return t(call.isGroup ? 'call.videoGroup' : 'call.videoPrivate')
  return t(call?.isGroup ? 'call.groupCall' : 'call.privateCall')
}

export function callStatus({ call, phase, error, durationSeconds }: CallStatusState, t: Translate): string {
  if (error) return error
  if (phase === 'calling' || phase === 'connecting') return t(`call.${phase}`)
  if (phase === 'active') return formatCallDuration(durationSeconds)
  if (phase !== 'incoming') return t('call.ended')
  if (call?.mediaKind === 'video') return t(call.isGroup ? 'call.incomingGroupVideo' : 'call.incomingVideo')
  return t(call?.isGroup ? 'call.incomingGroup' : 'call.incoming')
}
