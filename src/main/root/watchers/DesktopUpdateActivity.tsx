/*
 * Joins call phase, messages being sent and the stored outbox into one busy state for the desktop
 * shell. The first two come from hooks; the outbox is asked by watchUpdateActivity, which is
 * started anew whenever busy changes.
 */
import { useEffect } from 'react'
import { useCallPhase } from '../../../calls/index.ts'
import { useMessengerState, type MessengerState } from '../../../messaging/index.ts'
import { desktopBridge } from '../../../page/storage/index.ts'
import { watchUpdateActivity } from './updateActivity.ts'

const isSending = ({ messages }: MessengerState) =>
  Object.values(messages).some((window) => window.some((message) => message.status === 'sending'))

/** Lets the shell install an update only when nothing would be cut off. */
export function DesktopUpdateActivity({ hasPendingOutbox }: { hasPendingOutbox: () => Promise<boolean> }) {
  const phase = useCallPhase()
  const sending = useMessengerState(isSending)
  // An ended call no longer holds an update back, though its phase isn't idle yet.
  const busy = sending || (phase !== 'idle' && phase !== 'ended')

  useEffect(() => {
    const bridge = desktopBridge()
    if (!bridge) return undefined
    const report = (now: boolean) => bridge.setUpdateBusy(now)
    return watchUpdateActivity({ busy, hasPendingOutbox, report })
  }, [busy, hasPendingOutbox])

  return null
}
