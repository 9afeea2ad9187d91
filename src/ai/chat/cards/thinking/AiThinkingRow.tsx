import { stop } from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import type { Message } from '../../../../messaging/index.ts'
import { HapticPressable, Icon, Spinner } from '../../../../ui/index.ts'
import css from './AiThinkingRow.module.css'
import { ThinkingSparkle } from './ThinkingSparkle.tsx'

type Props = {
  item: Pick<Message, 'plaintext' | 'agent'>
  onStop?: (() => void) | undefined
  stopping?: boolean
  hintOverride?: string | undefined
}

const BRAINS = ['ruvo-ai-activity', 'ruvo-brain']

/** Who is at work, and on what. Its words change in place. */
export function AiThinkingRow({ item, onStop, stopping = false, hintOverride }: Props) {
  const { t } = useTranslation()
  const { plaintext, agent } = item
  const role = agent && !BRAINS.includes(agent.id) ? agent.role : ''

  return (
    <div className={css.row}>
      <ThinkingSparkle />
      <p role="status" className={css.words}>
        <b className={css.line}>{plaintext || t('aiRoom.thinking')}</b>
        <small className={css.line}>{hintOverride || role || t('aiRoom.thinkingHint')}</small>
      </p>
      {onStop && (
        <HapticPressable
          aria-label={t('aiPlatform.chat.stopAi')}
          className={css.stop}
          disabled={stopping}
          onPress={onStop}
        >
          {stopping ? <Spinner size={16} /> : <Icon icon={stop} size={14} />}
        </HapticPressable>
      )}
    </div>
  )
}
