/*
 * Shows the rows of a project's workspace. Most lead to another screen and take the project's id
 * along; renaming stays here and opens a sheet over the rows. Whether that sheet is open is the
 * only state, while the new name goes straight through onRenamed to the parent.
 */
import {
  chatbubblesOutline,
  createOutline,
  globeOutline,
  linkOutline,
  peopleOutline,
  pulseOutline,
  sparklesOutline,
} from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import type { AiProject } from '../../data/index.ts'
import { ActionRow, RowsCard } from '../../kit/index.ts'
import { RenameProjectSheet } from './RenameProjectSheet.tsx'

/**
 * installedCount comes from the parent because the project itself is not asked for its agents
 * here. It changes only the words under the agents row, not where that row leads.
 */
type Props = { project: AiProject; installedCount: number; onRenamed: (project: AiProject) => void }

/** All that belongs to a project, each a press away. */
export function WorkspaceRows({ project, installedCount, onRenamed }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  // Set by the first row and cleared by the sheet, which calls onClose when it is dismissed and
  // also after a rename that worked.
  const [isRenaming, setIsRenaming] = useState(false)
  // Returns a handler and does not navigate itself, so calling it while drawing is harmless:
  // open('/marketplace') only remembers the path until the row is pressed. The id goes along even
  // where the path has no [projectId] in it, as with the marketplace, which can then tell which
  // project it was opened from.
  const open = (path: string) => () => router.push(path, { projectId: project.id })
  // Zero counts as false, so a project without agents shows the hint instead of a count of 0.
  const agents = installedCount
    ? t('aiPlatform.install.installedCount', { count: installedCount })
    : t('aiPlatform.projects.agentsHint')

  return (
    <>
      <RowsCard>
        <ActionRow
          icon={createOutline}
          title={t('aiPlatform.projects.renameAction')}
          subtitle={t('aiPlatform.projects.renameHint')}
          onPress={() => setIsRenaming(true)}
        />
        <ActionRow
          icon={chatbubblesOutline}
          title={t('aiPlatform.projects.roomsTitle')}
          subtitle={t('aiPlatform.projects.roomsHint')}
          onPress={open('/projects/[projectId]/rooms')}
        />
        <ActionRow
          icon={peopleOutline}
          title={t('aiPlatform.projects.people')}
          subtitle={t('aiPlatform.projects.peopleHint')}
          onPress={open('/projects/[projectId]/rooms')}
        />
        <ActionRow
          icon={sparklesOutline}
          title={t('aiPlatform.projects.agents')}
          subtitle={agents}
          onPress={open('/marketplace')}
        />
        <ActionRow
          icon={linkOutline}
          title={t('aiPlatform.projects.connections')}
          subtitle={t('aiPlatform.projects.connectionsHint')}
          onPress={open('/projects/[projectId]/connections')}
        />
        <ActionRow
          icon={globeOutline}
          title={t('aiPlatform.projects.browser')}
          subtitle={t('aiPlatform.projects.browserHint')}
          onPress={open('/projects/[projectId]/browser-sessions')}
        />
        <ActionRow
          icon={pulseOutline}
          title={t('aiPlatform.projects.activity')}
          subtitle={t('aiPlatform.projects.activityHint')}
          onPress={open('/projects/[projectId]/activity')}
        />
      </RowsCard>
      <RenameProjectSheet
        project={project}
        visible={isRenaming}
        onClose={() => setIsRenaming(false)}
        onRenamed={onRenamed}
      />
    </>
  )
}
