/*
 * Shows the draft as a card before the agent is made: its face, name and description, then chips
 * for category and model strategy. It only reads the draft and edits nothing, so whatever the
 * other steps wrote appears here at the next render. The community chip and both hints are the
 * same for every draft.
 */
import { peopleOutline } from 'ionicons/icons'
import { useTranslation } from '../../../../i18n/index.ts'
import { AppChip, Chips, localizedCategory, Stack, SurfaceCard } from '../../../kit/index.ts'
import { strategyLabel } from '../../strategyLabel.ts'
import css from './AgentReviewStep.module.css'
import type { StepProps } from './step.ts'

/**
 * Takes only the state out of the step props, since nothing here calls the maker. Name and
 * description are shown as they are, with no fallback text for empty ones.
 */
export function AgentReviewStep({ state: { draft } }: StepProps) {
  const { t } = useTranslation()
  const { avatar, name, description, category, modelStrategy } = draft
  return (
    <Stack>
      <SurfaceCard accent>
        <div className={css.agent}>
          <span className={css.face}>{avatar}</span>
          <div>
            <h3>{name}</h3>
            <p>{description}</p>
          </div>
        </div>
        <Chips>
          <AppChip label={localizedCategory(t, category)} />
          <AppChip label={strategyLabel(t, modelStrategy)} />
          <AppChip icon={peopleOutline} label={t('aiPlatform.marketplace.community')} />
        </Chips>
        <p className={css.note}>{t('aiPlatform.agentCreate.privateHint')}</p>
      </SurfaceCard>
      <SurfaceCard>
        <p className={css.plain}>{t('aiPlatform.agentCreate.communityHint')}</p>
      </SurfaceCard>
    </Stack>
  )
}
