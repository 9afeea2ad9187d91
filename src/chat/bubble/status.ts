import { alertCircle, checkmark, checkmarkDone, timeOutline } from 'ionicons/icons'

import type { MessageStatus } from '../../messaging/index.ts'

/** How the sender learns what became of a message. */
export const messageStatusIcon = {
  failed: { icon: alertCircle, label: 'chat.failed' },
  sending: { icon: timeOutline, label: 'chat.sending' },
  sent: { icon: checkmark, label: 'chat.sent' },
  delivered: { icon: checkmarkDone, label: 'chat.delivered' },
  read: { icon: checkmarkDone, label: 'chat.read' },
} as const satisfies Record<MessageStatus, object>
