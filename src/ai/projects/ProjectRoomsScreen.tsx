/*
 * Lists the rooms linked to the project named in the route and leads to a screen that creates
 * another for it. The project is read once for its name and its room ids, and each row then looks
 * up its own conversation by id. The body has three outcomes: the project, word that there is
 * none, or the state of the reading.
 */
import { add, chatbubblesOutline, peopleOutline, sparklesOutline } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { useConversation } from '../../messaging/index.ts'
import { openChat, useRouter, useScreenParams } from '../../page/navigation/index.ts'
import { IconButton } from '../../ui/index.ts'
import { useAi } from '../AiProvider.tsx'
import {
  ActionRow,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  PlatformState,
  PrimaryButton,
  RowsCard,
  SectionTitle,
  StillReading,
  useReading,
} from '../kit/index.ts'
import { NoSuchProject } from './NoSuchProject.tsx'

export function ProjectRoomsScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { projectId = '' } = useScreenParams()
  const { platform } = useAi()
  // The wrapping object tells "read, but no such project" from "not read yet". With no project the
  // value is an object whose project is empty, which leads to NoSuchProject; without the wrapper
  // both cases would be empty and the screen would go on as if still reading.
  const reading = useReading(async () => ({ project: await platform.getProject(projectId) }), projectId)
  const project = reading.value?.project

  return (
    <PlatformScreen>
      <PlatformHeader title={t('aiPlatform.projects.roomsTitle')} subtitle={project?.name} />
      {project ? (
        <PlatformContent>
          <PrimaryButton
            icon={add}
            label={t('aiPlatform.create.title')}
            onPress={() => router.push('/ai-rooms/create', { projectId })}
          />
          <SectionTitle>{t('aiPlatform.projects.linkedRooms')}</SectionTitle>
          {project.roomIds.length ? (
            <RowsCard>
              {project.roomIds.map((id) => (
                <RoomRow key={id} id={id} />
              ))}
            </RowsCard>
          ) : (
            <PlatformState
              icon={chatbubblesOutline}
              title={t('aiPlatform.projects.noRooms')}
              description={t('aiPlatform.projects.noRoomsHint')}
            />
          )}
        </PlatformContent>
      ) : reading.value ? (
        <NoSuchProject />
      ) : (
        <StillReading reading={reading} />
      )}
    </PlatformScreen>
  )
}

/**
 * A component of its own because a hook can't be called inside the map over the ids, whose number
 * may change between renders.
 */
function RoomRow({ id }: { id: string }) {
  const { t } = useTranslation()
  const router = useRouter()
  // May be empty for an id whose conversation isn't at hand. The row then has a general title, the
  // plain chat icon and no member count, but it still opens, since opening needs just the id.
  const room = useConversation(id)
  return (
    <ActionRow
      icon={room?.aiRoom ? sparklesOutline : chatbubblesOutline}
      title={room?.title ?? t('aiPlatform.room.aiRoom')}
      subtitle={room && t('chat.member', { count: room.memberCount })}
      onPress={() => openChat(router, id)}
      trailing={
        <IconButton
          icon={peopleOutline}
          label={t('aiPlatform.room.members')}
          onPress={() => router.push('/group-info/[id]', { id })}
        />
      }
    />
  )
}
