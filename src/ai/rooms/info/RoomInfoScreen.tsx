/*
 * Lays out what a room consists of as rows that lead to the screens where it is changed. One
 * overview feeds most of them and is shared with the autonomy hook, so a saved level appears here
 * at once. Rows whose data isn't there yet say that it is loading, and those that depend on it or
 * on a right the person lacks get no action. Deleting is offered to the owner alone, and the room
 * is remembered here while that runs.
 */
import {
  documentsOutline,
  folderOpenOutline,
  gitBranchOutline,
  linkOutline,
  notificationsOutline,
  peopleOutline,
  pulseOutline,
  shieldCheckmarkOutline,
  sparklesOutline,
} from 'ionicons/icons'
import { useState } from 'react'
import { useAuth } from '../../../accounts/index.ts'
import { useTranslation } from '../../../i18n/index.ts'
import { type Conversation, useConversation } from '../../../messaging/index.ts'
import { openChat, useRouter } from '../../../page/navigation/index.ts'
import {
  ActionRow,
  localizedAgentName,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  ReadAgainRow,
  SectionTitle,
  RowsCard,
} from '../../kit/index.ts'
import { useRoomId } from '../useRoomId.ts'
import { DeleteRoom } from './DeleteRoom.tsx'
import { RoomHero } from './RoomHero.tsx'
import { useAutonomy } from './useAutonomy.ts'
import { useNoticePermission } from './useNoticePermission.ts'
import { useRoomOverview } from './useRoomOverview.ts'

/** Who and what is in a room with agents, and where all of it is changed. */
export function RoomInfoScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  /** Out of the list already, though the service may still refuse. */
  const [leaving, setLeaving] = useState<Conversation>()
  // `stays` is true from the moment the deletion begins until DeleteRoom reports that it failed.
  const roomId = useRoomId({ stays: !!leaving })
  // Falls back to the remembered room when the list has lost it. Without this the delete row,
  // which needs a chat, would vanish in the middle of its own work, along with its open sheet.
  const chat = useConversation(roomId) ?? leaving
  // Compared with the room's owner to decide whether the delete row is there.
  const userId = useAuth().user?.id
  const shown = useRoomOverview(roomId)
  // Gets the same overview state that is shown here, to write the new level into it and read it
  // again.
  const autonomy = useAutonomy(roomId, shown)
  // Concerns the browser's permission for the whole app, not a setting of this room.
  const notices = useNoticePermission()

  const { overview } = shown
  // All three are undefined until the overview is there, so a missing project alone doesn't mean
  // the room has none; the rows check `overview` as well.
  const { workspace, project, installed } = overview ?? {}
  /** It has one, which only its owner sees. */
  const isOthersProject = !project && !!workspace?.projectId
  // The dash is for a read that failed with nothing to show, where the row for reading again
  // appears too.
  const loading = shown.isMissing ? '—' : t('aiPlatform.states.loading')
  /** Until it is known, nothing is said of it. */
  const known = (text: string) => (overview ? text : loading)
  // Every such route gets the room's id; `more` can add further parameters.
  const open = (route: string, more = {}) => router.push(`/rooms/[roomId]/${route}`, { roomId, ...more })
  // To be called only where `project` is set, as the `!` relies on it: the connections row checks
  // it first, and the activity row exists only with a project.
  const openProject = (route: string) =>
    router.push(`/projects/[projectId]/${route}`, { projectId: project!.id, roomId })
  // Three cases: a visible project is named, somebody else's gets the general subtitle, and with
  // none the person is told to choose one first. Before the overview is there this yields the last
  // text too, which is why the row passes it through `known`.
  const services = project
    ? t('aiPlatform.room.connectionsHint', { project: project.name })
    : t(isOthersProject ? 'aiPlatform.connections.subtitle' : 'aiPlatform.room.chooseProjectFirst')
  // Stays undefined until the agents are known. An empty list joins to an empty text, which the
  // row replaces with the words for no agents.
  const agentNames = installed?.map(({ agentTemplateId, title }) =>
    localizedAgentName(t, agentTemplateId, title),
  )

  // An undefined onPress is how a row is left without an action. The connections row leads to the
  // project's services if there is one, and otherwise to choosing a project; with somebody else's
  // project it leads nowhere. The autonomy row also pauses while a level is being saved, so two
  // saves can't overlap.
  return (
    <PlatformScreen>
      <PlatformHeader title={t('aiPlatform.room.info')} />
      <RoomHero roomId={roomId} chat={chat} agents={installed?.length} />
      <PlatformContent>
        {shown.isMissing && <ReadAgainRow onPress={() => void shown.reload()} />}
        <SectionTitle>{t('aiPlatform.room.workspace')}</SectionTitle>
        <RowsCard>
          <ActionRow
            icon={peopleOutline}
            title={t('aiPlatform.room.members')}
            subtitle={t('aiPlatform.room.peopleAndAgents')}
            onPress={() => router.push('/group-info/[id]', { id: roomId })}
          />
          <ActionRow
            icon={sparklesOutline}
            title={t('aiPlatform.room.agents')}
            subtitle={known(agentNames?.join(' · ') || t('aiPlatform.room.noAgents'))}
            onPress={() => open('agents')}
          />
          <ActionRow
            icon={folderOpenOutline}
            title={t('aiPlatform.room.project')}
            subtitle={known(
              project?.name ?? t(`aiPlatform.room.${isOthersProject ? 'othersProject' : 'noProject'}`),
            )}
            onPress={chat?.canManageAiProject ? () => open('project') : undefined}
          />
          <ActionRow
            icon={linkOutline}
            title={t('aiPlatform.connections.title')}
            subtitle={known(services)}
            onPress={
              chat?.canManageAiProject && overview && !isOthersProject
                ? () => (project ? openProject('connections') : open('project'))
                : undefined
            }
          />
        </RowsCard>

        <SectionTitle>{t('aiPlatform.room.chat')}</SectionTitle>
        <RowsCard>
          <ActionRow
            icon={notificationsOutline}
            title={t('aiPlatform.room.notifications')}
            subtitle={t(notices.isGranted ? 'aiPlatform.room.enabled' : 'aiPlatform.room.disabled')}
            onPress={() => void notices.ask()}
          />
          <ActionRow
            icon={documentsOutline}
            title={t('aiPlatform.room.files')}
            subtitle={t('aiPlatform.room.filesHint')}
            onPress={() => openChat(router, roomId)}
          />
        </RowsCard>

        <SectionTitle>{t('aiPlatform.room.control')}</SectionTitle>
        <RowsCard>
          <ActionRow
            icon={sparklesOutline}
            title="Talvek Brain"
            subtitle={t('aiRoom.orchestrator')}
            onPress={() => open('brain')}
          />
          <ActionRow
            icon={shieldCheckmarkOutline}
            title={t('aiPlatform.room.autonomy')}
            subtitle={
              workspace && !autonomy.isSaving ? t(`aiPlatform.autonomy.${workspace.autonomy}`) : loading
            }
            onPress={chat?.canManageMembers && overview && !autonomy.isSaving ? autonomy.ask : undefined}
          />
          <ActionRow
            icon={gitBranchOutline}
            title={t('aiPlatform.automation.title')}
            subtitle={workspace?.workflow?.title ?? t('aiPlatform.automation.subtitle')}
            onPress={overview && (() => open('automation'))}
          />
          {project && (
            <ActionRow
              icon={pulseOutline}
              title={t('aiPlatform.activity.title')}
              subtitle={t('aiPlatform.activity.subtitle')}
              onPress={() => openProject('activity')}
            />
          )}
          {chat && chat.ownerId === userId && <DeleteRoom room={chat} onLeaving={setLeaving} />}
        </RowsCard>
      </PlatformContent>
    </PlatformScreen>
  )
}
