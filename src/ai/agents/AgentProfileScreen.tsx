/*
 * Reads the agent named in the route and shows its profile, a notice that there is none, or the
 * state of the reading. The model strategy is read apart from the agent, so the profile can appear
 * before it is known.
 */
import { useTranslation } from '../../i18n/index.ts'
import { useScreenParams } from '../../page/navigation/index.ts'
import { useAi } from '../AiProvider.tsx'
import { PlatformHeader, PlatformScreen, StillReading, useReading } from '../kit/index.ts'
import { NoSuchAgent } from './NoSuchAgent.tsx'
import { AgentProfile } from './profile/AgentProfile.tsx'

export function AgentProfileScreen() {
  const { t } = useTranslation()
  const { agentId = '' } = useScreenParams()
  const { platform } = useAi()
  // The agent is wrapped in an object so that a finished reading has a value even when no agent
  // was found; that tells "none" from "not read yet". Drafts are listed just for an agent whose
  // official is false, and the one with the same id goes along.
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
        <NoSuchAgent />
      ) : (
        <StillReading reading={reading} />
      )}
    </PlatformScreen>
  )
}
