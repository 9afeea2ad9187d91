/*
 * Shows who works in a room: its people, its Brain, the agents installed in it, and those that
 * come with its project. The room id from the address feeds two sources, the conversation for
 * people and rights, and `useRoomTeam` for agents, project, model strategy and video generator.
 * Rows and the generator picker don't keep results themselves: they report a finished change,
 * which is merged into the team, and the lists are derived from it again. The same component
 * serves as the agents-only screen, with the people left out.
 */
import { folderOpenOutline, personAddOutline, personCircleOutline, sparklesOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useConversation } from '../../../messaging/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { Avatar, discColor } from '../../../ui/index.ts'
import type { RoomAgentListing } from '../../data/index.ts'
import {
  ActionRow,
  AppChip,
  AgentFace,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  PrimaryButton,
  ReadAgainRow,
  SectionTitle,
  RowsCard,
} from '../../kit/index.ts'
import { strategyLine } from '../strategyLine.ts'
import { useRoomId } from '../useRoomId.ts'
import { InstalledAgentRow } from './InstalledAgentRow.tsx'
import css from './RoomMembersScreen.module.css'
import { useRoomTeam } from './useRoomTeam.ts'
import { VideoGenerator } from './VideoGenerator.tsx'

/** `ruvo-core-024` is the platform's own. */
const VIDEO_AGENTS = ['video-agent', 'ruvo-core-024']

/** Who and what works in a room with agents. */
export function RoomMembersScreen({ agentsOnly = false }: { agentsOnly?: boolean }) {
  const { t } = useTranslation()
  const router = useRouter()
  // An address without a room gives an empty string here, not undefined. The hook also leads away
  // to the chats once the messenger has loaded and the conversation isn't there.
  const roomId = useRoomId()
  // Undefined as long as the conversation isn't known, hence the optional chaining below: no
  // people, an empty room title and no rights until then.
  const chat = useConversation(roomId)
  const { team, isExpected, again, change } = useRoomTeam(roomId)
  const { installed, project, strategy, videoGeneratorId } = team
  // One list of installed agents feeds two cards: these get a section under the project's name,
  // the rest stand below the Brain. With none from the project the whole section is left out.
  const ofProject = installed.filter(({ isOfProject }) => isOfProject)
  // Decides at once about removing agents, changing the video generator, the two buttons at the
  // end and where the Brain row leads: `/rooms/[roomId]/brain/model` with the right,
  // `/rooms/[roomId]/brain` without it.
  const canManageAgents = !!chat?.canManageAiAgents

  // Shared by both cards. An agent of the project can't be removed here, whatever rights one has,
  // and only such a row is given the project's id. After a removal the agent is filtered out of
  // the known team straight away, without waiting for another read.
  const row = (listing: RoomAgentListing) => (
    <InstalledAgentRow
      key={listing.id}
      listing={listing}
      roomId={roomId}
      projectId={listing.isOfProject ? project?.id : undefined}
      roomTitle={chat?.title ?? ''}
      canRemove={canManageAgents && !listing.isOfProject}
      onRemoved={() => change({ installed: installed.filter(({ id }) => id !== listing.id) })}
    />
  )

  return (
    <PlatformScreen>
      <PlatformHeader title={t(agentsOnly ? 'aiPlatform.room.agents' : 'aiPlatform.room.members')} />
      <PlatformContent expecting={isExpected}>
        {!agentsOnly && (
          <>
            <SectionTitle>{t('aiPlatform.projects.people')}</SectionTitle>
            <RowsCard>
              {chat?.members.map(({ id, displayName, handle, avatarUrl }) => (
                <ActionRow
                  key={id}
                  icon={personCircleOutline}
                  leading={
                    <Avatar size={42} label={displayName} uri={avatarUrl} backgroundColor={discColor(id)} />
                  }
                  title={displayName}
                  subtitle={`@${handle}`}
                />
              ))}
            </RowsCard>
            {chat?.canManageMembers && (
              <div className={css.buttons}>
                <PrimaryButton
                  icon={personAddOutline}
                  label={t('aiPlatform.room.invite')}
                  onPress={() => router.push('/group-info/[id]', { id: roomId })}
                />
              </div>
            )}
          </>
        )}

        <SectionTitle>{t('aiPlatform.room.agents')}</SectionTitle>
        <RowsCard>
          <ActionRow
            icon={sparklesOutline}
            leading={<AgentFace id="ruvo-brain" avatar="🧠" size={42} />}
            title="Talvek Brain"
            badge="RUVO"
            subtitle={strategy ? strategyLine(t, strategy) : t('aiRoom.orchestrator')}
            onPress={() => router.push(`/rooms/[roomId]/brain${canManageAgents ? '/model' : ''}`, { roomId })}
          />
          {installed.filter(({ isOfProject }) => !isOfProject).map(row)}
        </RowsCard>
        {again && (
          <div className={css.again}>
            <ReadAgainRow onPress={again} />
          </div>
        )}

        {ofProject.length > 0 && (
          <>
            <SectionTitle
              action={
                project && (
                  <AppChip
                    icon={folderOpenOutline}
                    label={project.name}
                    onPress={() => router.push('/projects/[projectId]', { projectId: project.id })}
                  />
                )
              }
            >
              {t('aiPlatform.room.projectAgents')}
            </SectionTitle>
            <RowsCard>{ofProject.map(row)}</RowsCard>
          </>
        )}

        {installed.some(({ agentTemplateId }) => VIDEO_AGENTS.includes(agentTemplateId)) && (
          <VideoGenerator
            roomId={roomId}
            value={videoGeneratorId}
            canChange={canManageAgents}
            onChanged={(id) => change({ videoGeneratorId: id })}
          />
        )}

        {canManageAgents && !isExpected && (
          <div className={css.buttons}>
            <PrimaryButton
              icon={personAddOutline}
              label={t('aiPlatform.room.addAgent')}
              onPress={() => router.push('/marketplace', { roomId })}
            />
            <PrimaryButton
              secondary
              icon={sparklesOutline}
              label={t('aiPlatform.room.createAgent')}
              onPress={() => router.push('/agents/create')}
            />
          </div>
        )}
      </PlatformContent>
    </PlatformScreen>
  )
}

export const RoomAgentsScreen = () => <RoomMembersScreen agentsOnly />
