/*
 * Reads a project together with what is installed for it, and hands both to the view that shows
 * them. That view gets reading.change to report its own changes, so the reading here stays the one
 * holder of the data.
 */
import { useTranslation } from '../../i18n/index.ts'
import { useScreenParams } from '../../page/navigation/index.ts'
import { useAi } from '../AiProvider.tsx'
import { PlatformHeader, PlatformScreen, StillReading, useReading } from '../kit/index.ts'
import { NoSuchProject } from './NoSuchProject.tsx'
import { Project } from './project/Project.tsx'

export function ProjectScreen() {
  const { t } = useTranslation()
  const { projectId = '' } = useScreenParams()
  const { platform } = useAi()
  const reading = useReading(async () => {
    // Started before the project is awaited, so that the two requests run side by side.
    const installed = platform.listInstalledListingsForTarget('project', projectId)
    // Without a handler this would be an unhandled rejection when no project is found, as nothing
    // awaits it then. The await below still throws if there is a project.
    installed.catch(() => {}) // it may fail where there is no project
    const project = await platform.getProject(projectId)
    return { project, installed: project && (await installed) }
  }, projectId)
  const { project, installed } = reading.value ?? {}

  return (
    <PlatformScreen>
      <PlatformHeader
        title={project?.name ?? t('aiPlatform.projects.project')}
        expecting={!reading.value && !reading.failed}
        subtitle={project && t('aiPlatform.projects.secureWorkspace')}
      />
      {project && installed ? (
        <Project project={project} installed={installed} onChange={reading.change} />
      ) : reading.value ? (
        <NoSuchProject leadsBack />
      ) : (
        <StillReading reading={reading} />
      )}
    </PlatformScreen>
  )
}
