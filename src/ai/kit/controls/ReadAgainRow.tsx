import { cloudOfflineOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { RowsCard } from '../cards/RowsCard.tsx'
import { ActionRow } from './ActionRow.tsx'
import { AppChip } from './AppChip.tsx'

/** In place of a list that didn't come, on a screen that has more to show. */
export function ReadAgainRow({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation()
  return (
    <RowsCard>
      <ActionRow
        icon={cloudOfflineOutline}
        tone="warning"
        title={t('aiPlatform.states.error')}
        subtitle={t('aiPlatform.states.errorHint')}
        trailing={<AppChip label={t('aiPlatform.retry')} onPress={onPress} />}
      />
    </RowsCard>
  )
}
