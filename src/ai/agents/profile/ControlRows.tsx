/*
 * Lists the ways from an agent's profile to its settings and activity, each as a row that pushes a
 * route below that agent. The component keeps no state.
 */
import { pulseOutline, shieldCheckmarkOutline, sparklesOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import type { ModelStrategy } from '../../data/index.ts'
import { ActionRow, RowsCard } from '../../kit/index.ts'
import { strategyLabel } from '../strategyLabel.ts'

export function ControlRows({ agentId, strategy }: { agentId: string; strategy: ModelStrategy | undefined }) {
  const { t } = useTranslation()
  const router = useRouter()
  // An id serves as React key, as the end of the title's translation key and as the last part of
  // the route: 'model' gives aiPlatform.agent.model and /agents/[agentId]/model. Rename one and
  // both must follow. Without a strategy the model row has no subtitle.
  const rows = [
    { id: 'model', icon: sparklesOutline, subtitle: strategy && strategyLabel(t, strategy) },
    { id: 'permissions', icon: shieldCheckmarkOutline, subtitle: t('aiPlatform.autonomy.approval') },
    { id: 'activity', icon: pulseOutline, subtitle: t('aiPlatform.agent.activityHint') },
  ] as const
  return (
    <RowsCard>
      {rows.map(({ id, icon, subtitle }) => (
        <ActionRow
          key={id}
          icon={icon}
          title={t(`aiPlatform.agent.${id}`)}
          subtitle={subtitle}
          onPress={() => router.push(`/agents/[agentId]/${id}`, { agentId })}
        />
      ))}
    </RowsCard>
  )
}
