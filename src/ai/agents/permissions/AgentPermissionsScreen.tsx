/*
 * Reads the permissions of the agent named in the route and hands them to the form. Until there is
 * a value, the state of the reading is shown instead. The form copies its input once, when it
 * mounts, so it is keyed by agent to start afresh for another one.
 */
import { useTranslation } from '../../../i18n/index.ts'
import { useScreenParams } from '../../../page/navigation/index.ts'
import { useAi } from '../../AiProvider.tsx'
import { PlatformHeader, PlatformScreen, StillReading, useReading } from '../../kit/index.ts'
import { PermissionsForm } from './PermissionsForm.tsx'

export function AgentPermissionsScreen() {
  const { t } = useTranslation()
  const { agentId = '' } = useScreenParams()
  const { platform } = useAi()
  // The function is new on each render; the agent id is what identifies the reading.
  const reading = useReading(() => platform.getAgentPermissions(agentId), agentId)

  return (
    <PlatformScreen>
      <PlatformHeader
        title={t('aiPlatform.permissions.title')}
        subtitle={t('aiPlatform.permissions.subtitle')}
      />
      {reading.value ? (
        <PermissionsForm key={agentId} agentId={agentId} stored={reading.value} />
      ) : (
        <StillReading reading={reading} />
      )}
    </PlatformScreen>
  )
}
