/*
 * Draws one past call, whatever its outcome, as a row that can be pressed. The label and the icons
 * follow from the call's kind, direction and outcome, while the selection is held by the parent,
 * which passes it in and hears of presses. While a selection is active the row acts as a checkbox;
 * otherwise its description offers to call back.
 */
import { arrowDownOutline, arrowUpOutline, callOutline, checkmark, videocamOutline } from 'ionicons/icons'

import { useTranslation } from '../../i18n/index.ts'
import { HapticPressable, Icon } from '../../ui/index.ts'
import { callHistoryLabelKey, isAlarming, type CallHistoryEntry } from './entries.ts'
import css from './MissedCallCard.module.css'

type Props = {
  call: CallHistoryEntry
  disabled: boolean
  selectionActive: boolean
  selected: boolean
  onPress: () => void
  /** A press of the other mouse button, too. */
  onLongPress: () => void
}

/** One call among the messages of a chat, at the side of whoever called. */
export function MissedCallCard({ call, disabled, selectionActive, selected, onPress, onLongPress }: Props) {
  const { t, language } = useTranslation()
  // A completed call is named by its direction, any other by its outcome: an outgoing completed
  // video call gets `callHistory.outgoingVideo`, a missed audio call `callHistory.missed` from
  // either side.
  const label = t(callHistoryLabelKey(call.direction, call.outcome, call.mediaKind))
  // In the time zone of whoever looks, and in the language of the app rather than the browser's.
  const time = new Date(call.createdAt).toLocaleTimeString(language, { hour: '2-digit', minute: '2-digit' })
  const isOutgoing = call.direction === 'outgoing'
  // Conditions that don't hold leave `false` here, which is filtered out before the names are
  // joined.
  const look = [
    css.row,
    isOutgoing && css.outgoing,
    selected && css.selected,
    isAlarming(call) && css.alarming,
  ]

  return (
    <HapticPressable
      className={look.filter(Boolean).join(' ')}
      tabIndex={-1}
      role={selectionActive ? 'checkbox' : undefined}
      aria-checked={selectionActive ? selected : undefined}
      aria-label={`${label}, ${time}`}
      aria-description={t(selectionActive ? 'callHistory.selectHint' : 'callHistory.callback')}
      disabled={disabled}
      onPress={onPress}
      onLongPress={onLongPress}
      onContextMenu={(event) => {
        // Keeps the browser's own menu closed, and the event from handlers further out, so that
        // only the long press answers.
        event.preventDefault()
        event.stopPropagation()
        onLongPress()
      }}
    >
      {selectionActive && <span className={css.box}>{selected && <Icon icon={checkmark} size={16} />}</span>}
      <span className={css.card}>
        <span className={css.icon}>
          <Icon icon={call.mediaKind === 'video' ? videocamOutline : callOutline} />
          <i>
            <Icon icon={isOutgoing ? arrowUpOutline : arrowDownOutline} size={10} />
          </i>
        </span>
        <span>
          <b>{label}</b>
          <time dateTime={call.createdAt}>{time}</time>
        </span>
      </span>
    </HapticPressable>
  )
}
