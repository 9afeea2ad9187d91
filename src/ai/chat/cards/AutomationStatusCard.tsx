/*
 * Shows an automation message as one pressable line with an icon for its state. The text is split
 * into lines: the first is the title, the others are joined into the detail.
 */
import { alertCircle, checkmarkCircle, chevronForward, sync } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { HapticPressable, Icon } from '../../../ui/index.ts'
import type { AutomationMessage } from '../../brain/automation.ts'
import css from './AutomationStatusCard.module.css'

type Props = {
  item: Pick<AutomationMessage, 'plaintext' | 'agentActivity' | 'needsAttention'>
  onPress: () => void
}

/** How the room's own schedule stands, in one line above the messages. */
export function AutomationStatusCard({ item, onPress }: Props) {
  const { t } = useTranslation()
  const { plaintext, agentActivity, needsAttention } = item
  const name = t('aiPlatform.automation.title')
  // Blank lines are dropped before the split, so "Report\n\n 9:00 \nSent" gives "Report" and "9:00
  // · Sent". The name steps in as title when no line is left.
  const [title = name, ...rest] = plaintext
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
  // Work in progress goes before attention: while the agent is thinking, `needsAttention` doesn't
  // show.
  const [icon, look] =
    agentActivity === 'thinking'
      ? [sync, css.working]
      : needsAttention
        ? [alertCircle, css.attention]
        : [checkmarkCircle, css.done]

  return (
    <HapticPressable aria-label={`${name}. ${plaintext}`} className={css.card} onPress={onPress}>
      <Icon icon={icon} className={look} />
      <span className={css.words}>
        <b>{title}</b>
        <span className={css.detail}>{rest.join(' · ')}</span>
      </span>
      <Icon icon={chevronForward} size={16} className={css.arrow} />
    </HapticPressable>
  )
}
