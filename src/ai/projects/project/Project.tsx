/*
 * Lays out the page of one project: its description and counts, the rows that lead to its parts,
 * the installed agents and the button to delete it. It keeps no state. A rename or a removal below
 * comes up as a callback, is turned into an update for onChange and returns as new props.
 */
import { useTranslation } from '../../../i18n/index.ts'
import type { AgentListing, AiProject } from '../../data/index.ts'
import { AppChip, Chips, PlatformContent, SectionTitle, SurfaceCard } from '../../kit/index.ts'
import { DeleteProjectButton } from './DeleteProjectButton.tsx'
import { InstalledAgents } from './InstalledAgents.tsx'
import css from './Project.module.css'
import { WorkspaceRows } from './WorkspaceRows.tsx'

/**
 * Either part may be undefined, so an update has to cope with that, as the removal does with its
 * optional call to filter.
 */
type Known = { project: AiProject | undefined; installed: AgentListing[] | undefined }
type Props = {
  project: AiProject
  installed: readonly AgentListing[]
  /**
   * Takes a function and not a finished value, so a change can build on what is known when it is
   * applied. A rename replaces project alone and keeps installed as it is by then, even if an
   * agent was removed meanwhile.
   */
  onChange: (to: (known: Known) => Known) => void
}

export function Project({ project, installed, onChange }: Props) {
  const { t } = useTranslation()
  // Of the rooms and connections only the number is shown here.
  const { description, roomIds, connectionIds } = project

  return (
    <PlatformContent>
      <SurfaceCard accent>
        <p className={css.description}>{description || t('aiPlatform.projects.emptyProject')}</p>
        <Chips>
          <AppChip label={t('aiPlatform.projects.roomCount', { count: roomIds.length })} />
          <AppChip label={`${installed.length} AI`} />
          <AppChip label={t('aiPlatform.projects.linkCount', { count: connectionIds.length })} />
        </Chips>
      </SurfaceCard>
      <SectionTitle>{t('aiPlatform.projects.workspace')}</SectionTitle>
      <WorkspaceRows
        project={project}
        installedCount={installed.length}
        onRenamed={(renamed) => onChange((known) => ({ ...known, project: renamed }))}
      />
      {installed.length > 0 && (
        <>
          <SectionTitle>{t('aiPlatform.install.installedHere')}</SectionTitle>
          <InstalledAgents
            project={project}
            installed={installed}
            onRemoved={(gone) =>
              onChange((known) => ({
                ...known,
                installed: known.installed?.filter(({ id }) => id !== gone.id),
              }))
            }
          />
        </>
      )}
      <SectionTitle>{t('aiPlatform.projects.isolation')}</SectionTitle>
      <p className={css.isolation}>{t('aiPlatform.projects.isolationHint')}</p>
      <DeleteProjectButton project={project} />
    </PlatformContent>
  )
}
