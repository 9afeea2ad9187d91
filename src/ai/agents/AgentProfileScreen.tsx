import { helpCircleOutline } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { useScreenParams } from '../../page/navigation/index.ts'
import { useAi } from '../AiProvider.tsx'
import { PlatformHeader, PlatformScreen, PlatformState, StillReading, useReading } from '../kit/index.ts'
import { AgentProfile } from './profile/AgentProfile.tsx'

export function AgentProfileScreen() {
  const { t } = useTranslation()
  const { agentId = '' } = useScreenParams()
  const { platform } = useAi()
  const reading = useReading(async () => {
    const agent = await platform.getAgentTemplate(agentId)
    const own = agent?.official === false ? await platform.listAgentDrafts() : []
    return { agent, draft: own.find(({ id }) => id === agentId) }
  }, agentId)
  const { value: strategy } = useReading(() => platform.getAgentModelStrategy(agentId), agentId)
  const { agent, draft } = reading.value ?? {}

  return (
    <PlatformScreen>
      <PlatformHeader title={t('aiPlatform.agent.profile')} />
      {agent ? (
        <AgentProfile agent={agent} strategy={strategy} draft={draft} />
      ) : reading.value ? (
        <PlatformState
          icon={helpCircleOutline}
          title={t('aiPlatform.states.unavailable')}
          description={t('aiPlatform.states.unavailableHint')}
        />
      ) : (
        <StillReading reading={reading} />
      )}
    </PlatformScreen>
  )
}
