/*
 * Shows one agent of a room as a row that opens its listing, with a button to remove it where that
 * is allowed. Removal is confirmed first, and the parent is told afterwards, as the row keeps no
 * list of its own.
 */
import { sparklesOutline, trashOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { IconButton } from '../../../ui/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { AgentListing } from '../../data/index.ts'
import {
  ActionRow,
  AgentFace,
  localizedAgentDescription,
  localizedAgentName,
  useAlerts,
} from '../../kit/index.ts'
import css from './InstalledAgentRow.module.css'

/**
 * The parent decides what may be removed and takes the agent off its list; nothing here checks
 * either.
 */
type Props = {
  listing: AgentListing
  roomId: string
  /** Where it was installed, if not in the room itself. */
  projectId: string | undefined
  /**
   * Only named in the question before removal.
   */
  roomTitle: string
  /**
   * Without it there is no button, but the row still opens the listing.
   */
  canRemove: boolean
  /**
   * Called after the service has confirmed the removal, not when it is asked for.
   */
  onRemoved: () => void
}

export function InstalledAgentRow({ listing, roomId, projectId, roomTitle, canRemove, onRemoved }: Props) {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  const { askBefore, tellFailure } = useAlerts()
  const { id: listingId, agentTemplateId, avatar, title, subtitle, official } = listing
  // Used for the title, in the question and as the heading of a failure.
  const name = localizedAgentName(t, agentTemplateId, title)

  // Always removes from the room, also when `projectId` is given. The failure handler is the
  // second argument of then(), so it answers for the removal alone and not for an error thrown by
  // `onRemoved`.
  const remove = () =>
    platform
      .uninstallListing(listingId, { targetType: 'room', targetId: roomId })
      .then(onRemoved, (error: unknown) => tellFailure(name, error))
  // Nothing is removed until the question is answered with its action.
  const ask = () =>
    askBefore(
      {
        title: t('aiPlatform.install.removeTitle'),
        message: t('aiPlatform.install.removeHint', { name, target: roomTitle }),
        action: t('aiPlatform.install.remove'),
      },
      () => void remove(),
    )

  // The listing is opened with either the project's id or the room's, never both: with a
  // `projectId` the room is left out, so the listing is seen from where the agent was installed.
  return (
    <ActionRow
      icon={sparklesOutline}
      leading={<AgentFace id={agentTemplateId} avatar={avatar} size={42} />}
      title={name}
      subtitle={localizedAgentDescription(t, agentTemplateId, subtitle)}
      badge={official ? 'RUVO' : undefined}
      trailing={
        canRemove ? (
          <IconButton
            icon={trashOutline}
            iconSize={19}
            label={t('aiPlatform.install.remove')}
            className={css.remove}
            onPress={ask}
          />
        ) : undefined
      }
      onPress={() =>
        router.push('/marketplace/[listingId]', { listingId, ...(projectId ? { projectId } : { roomId }) })
      }
    />
  )
}
