/*
 * English call-history wording: labels for call outcomes, then the texts for selecting calls and
 * deleting their records.
 */
import type { Texts } from '../measure.ts'

/**
 * Each of the seven outcomes has a Video twin, so a new outcome needs two entries. {{count}} is a
 * placeholder to keep verbatim; filled with 3, the line reads "Selected: 3".
 */
export const callHistory: Texts['callHistory'] = {
  outgoing: 'Outgoing call',
  outgoingVideo: 'Outgoing video call',
  incoming: 'Incoming call',
  incomingVideo: 'Incoming video call',
  cancelled: 'Cancelled call',
  cancelledVideo: 'Cancelled video call',
  declined: 'Declined call',
  declinedVideo: 'Declined video call',
  failed: 'Failed call',
  failedVideo: 'Failed video call',
  unanswered: 'No answer',
  unansweredVideo: 'Unanswered video call',
  missed: 'Missed call',
  missedVideo: 'Missed video call',
  callback: 'Call back',
  selected: 'Selected: {{count}}',
  selectHint: 'Tap calls to select them',
  cancel: 'Cancel selection',
  delete: 'Delete',
  deleteTitle: 'Delete selected calls?',
  deleteHint:
    'These records will be removed from your devices. Messages and other participants’ history will be kept.',
  deleteError: 'Could not delete calls. Check your connection and try again.',
}
