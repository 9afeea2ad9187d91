import type { ReactNode } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { useScreenParams } from '../../page/navigation/index.ts'
import { useAi } from '../AiProvider.tsx'
import { PlatformHeader, PlatformScreen, useReading } from '../kit/index.ts'
import { NoSuchAgent } from './NoSuchAgent.tsx'

/** A screen about an agent, unless there is no such one for this person. It needn't wait until that is known. */
export function OfAgent({ children }: { children: ReactNode }) {
  const { t } = useTranslation()
  const { agentId = '' } = useScreenParams()
  const { platform } = useAi()
  const { value: isThere } = useReading(async () => !!(await platform.getAgentTemplate(agentId)), agentId)
  if (isThere !== false) return children
  return (
    <PlatformScreen>
      <PlatformHeader title={t('aiPlatform.agent.profile')} />
      <NoSuchAgent />
    </PlatformScreen>
  )
}
