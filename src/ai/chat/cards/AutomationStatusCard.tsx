import { checkmarkCircle, chevronForward, sync } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import type { Message } from '../../../messaging/index.ts'
import { HapticPressable, Icon } from '../../../ui/index.ts'
import css from './AutomationStatusCard.module.css'

type Props = { item: Pick<Message, 'plaintext' | 'agentActivity'>; onPress: () => void }

/** How the room's own schedule stands, in one line above the messages. */
export function AutomationStatusCard({ item, onPress }: Props) {
  const { t } = useTranslation()
  const { plaintext, agentActivity } = item
  const name = t('aiPlatform.automation.title')
  const [title = name, ...rest] = plaintext
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
  const isWorking = agentActivity === 'thinking'

  return (
    <HapticPressable aria-label={`${name}. ${plaintext}`} className={css.card} onPress={onPress}>
      <Icon icon={isWorking ? sync : checkmarkCircle} className={isWorking ? css.working : css.done} />
      <b>{title}</b>
      <span className={css.detail}>{rest.join(' · ')}</span>
      <Icon icon={chevronForward} size={16} className={css.arrow} />
    </HapticPressable>
  )
}
