import { helpCircleOutline } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { PlatformState } from '../kit/index.ts'

export function NoSuchAgent() {
  const { t } = useTranslation()
  return (
    <PlatformState
      icon={helpCircleOutline}
      title={t('aiPlatform.states.unavailable')}
      description={t('aiPlatform.states.unavailableHint')}
    />
  )
}
