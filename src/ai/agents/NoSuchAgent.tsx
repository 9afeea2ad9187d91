/*
 * Says that an agent is unavailable and offers the way to the list of agents. The route is
 * replaced rather than pushed, so going back doesn't lead to the missing agent again.
 */
import { helpCircleOutline } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { PlatformState } from '../kit/index.ts'

export function NoSuchAgent() {
  const { t } = useTranslation()
  const router = useRouter()
  return (
    <PlatformState
      icon={helpCircleOutline}
      title={t('aiPlatform.states.unavailable')}
      description={t('aiPlatform.states.unavailableHint')}
      actionLabel={t('aiPlatform.agents.title')}
      onAction={() => router.replace('/agents')}
    />
  )
}
