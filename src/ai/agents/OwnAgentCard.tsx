/*
 * A pressable card for one of the person's own agents: avatar and name, then its state and
 * category.
 */
import { useTranslation } from '../../i18n/index.ts'
import { HapticPressable } from '../../ui/index.ts'
import type { AgentDraft } from '../data/index.ts'
import { localizedCategory } from '../kit/index.ts'
import css from './OwnAgentCard.module.css'

export function OwnAgentCard({ draft, onPress }: { draft: AgentDraft; onPress: () => void }) {
  const { t } = useTranslation()
  // A new draft has an empty name, and the card then says "untitled" instead.
  const { avatar, name, status, readyToUse, category } = draft
  // Published wins over readyToUse: a published agent is called that even if readyToUse is false.
  // Otherwise readyToUse decides between private and draft.
  const state =
    status === 'published'
      ? t('aiPlatform.creator.status.published')
      : t(readyToUse ? 'aiPlatform.agent.private' : 'aiPlatform.creator.status.draft')

  return (
    <HapticPressable className={css.card} onPress={onPress}>
      <span className={css.line}>
        <b className={css.name}>
          {avatar} {name || t('aiPlatform.agents.untitled')}
        </b>
        <i>{t('aiPlatform.agent.yours')}</i>
      </span>
      <small>
        {state} · {localizedCategory(t, category)}
      </small>
    </HapticPressable>
  )
}
