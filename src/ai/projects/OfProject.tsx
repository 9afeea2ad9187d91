import type { ReactNode } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { useScreenParams } from '../../page/navigation/index.ts'
import { useAi } from '../AiProvider.tsx'
import { PlatformHeader, PlatformScreen, useReading } from '../kit/index.ts'
import { NoSuchProject } from './NoSuchProject.tsx'

/** A screen about a project, unless there is no such one for this person. It needn't wait until that is known. */
export function OfProject({ children }: { children: ReactNode }) {
  const { t } = useTranslation()
  const { projectId = '' } = useScreenParams()
  const { platform } = useAi()
  const { value: isThere } = useReading(
    async () => !projectId || !!(await platform.getProjectSummary(projectId)),
    projectId,
  )
  if (isThere !== false) return children
  return (
    <PlatformScreen>
      <PlatformHeader title={t('aiPlatform.projects.project')} />
      <NoSuchProject leadsBack />
    </PlatformScreen>
  )
}
