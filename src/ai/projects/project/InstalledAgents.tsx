/*
 * Lists the agents installed in a project, each row leading to its listing and carrying a button
 * to remove it. Removal goes from ask, which wants a confirmation, to remove, which calls the
 * platform and then reports to the parent. The list itself belongs to the parent, so a row
 * disappears only when the parent passes a shorter one.
 */
import { sparklesOutline, trashOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { IconButton } from '../../../ui/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { AgentListing, AiProject } from '../../data/index.ts'
import {
  ActionRow,
  AgentFace,
  localizedAgentDescription,
  localizedAgentName,
  RowsCard,
  useAlerts,
} from '../../kit/index.ts'
import css from './Project.module.css'

type Props = {
  project: AiProject
  installed: readonly AgentListing[]
  /**
   * Called once the platform has removed the agent, never after a failure.
   */
  onRemoved: (listing: AgentListing) => void
}

export function InstalledAgents({ project, installed, onRemoved }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  const { askBefore, tellFailure } = useAlerts()
  // Used for both the row and the question, so that the person confirms the same name they
  // pressed. The title goes along with the template's id to localizedAgentName.
  const nameOf = ({ agentTemplateId, title }: AgentListing) => localizedAgentName(t, agentTemplateId, title)

  async function remove(listing: AgentListing) {
    try {
      // The target limits the removal to this project; the listing is named by its own id, not by
      // that of its template.
      await platform.uninstallListing(listing.id, { targetType: 'project', targetId: project.id })
      // Has to come after the await: if the call fails, this is skipped, the row stays and the
      // failure is told.
      onRemoved(listing)
    } catch (error) {
      tellFailure(t('aiPlatform.states.error'), error)
    }
  }
  // Nothing is removed by calling this; the removal is handed over as the answer to the question.
  const ask = (listing: AgentListing) =>
    askBefore(
      {
        title: t('aiPlatform.install.removeTitle'),
        message: t('aiPlatform.install.removeHint', { name: nameOf(listing), target: project.name }),
        action: t('aiPlatform.install.remove'),
      },
      () => void remove(listing),
    )

  return (
    <RowsCard>
      {installed.map((listing) => {
        const { id, agentTemplateId, avatar, subtitle, official } = listing
        return (
          <ActionRow
            key={id}
            icon={sparklesOutline}
            leading={<AgentFace id={agentTemplateId} avatar={avatar} size={42} />}
            title={nameOf(listing)}
            subtitle={localizedAgentDescription(t, agentTemplateId, subtitle)}
            badge={official ? 'RUVO' : undefined}
            onPress={() => router.push('/marketplace/[listingId]', { listingId: id, projectId: project.id })}
            trailing={
              <IconButton
                icon={trashOutline}
                iconSize={18}
                className={css.remove}
                label={t('aiPlatform.install.remove')}
                onPress={() => ask(listing)}
              />
            }
          />
        )
      })}
    </RowsCard>
  )
}
