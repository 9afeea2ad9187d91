/*
 * Lists the person's projects, each leading to its own screen, and offers to create one. While the
 * list is being read or has failed, the header and section title stay and only the place of the
 * list shows that state. The way to create moves with the result: a button on top of a filled
 * list, or the action of the notice when the list is empty.
 */
import { add, folderOpenOutline, personOutline } from 'ionicons/icons'
import { useTranslation } from '../../i18n/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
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

export function ProjectsScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  // The method is handed over detached from platform, so it has to work without `this`.
  const reading = useReading(platform.listProjects)
  // Undefined until read. An empty array is truthy, so `!projects` means "not read" and the length
  // alone decides between rows and the empty notice.
  const projects = reading.value
  // Shared by the top button and the empty notice, of which one at most is on the screen.
  const create = () => router.push('/projects/create')

  return (
    <PlatformScreen>
      <PlatformHeader title={t('aiPlatform.projects.title')} subtitle={t('aiPlatform.projects.subtitle')} />
      <PlatformContent expecting={!projects && !reading.failed}>
        {!!projects?.length && (
          <PrimaryButton icon={add} label={t('aiPlatform.projects.create')} onPress={create} />
        )}
        <SectionTitle>{t('aiPlatform.projects.yours')}</SectionTitle>
        {!projects ? (
          <StillReading reading={reading} />
        ) : projects.length ? (
          <RowsCard>
            {projects.map(({ id, name, description, isPersonal, agentIds }) => (
              <ActionRow
                key={id}
                icon={isPersonal ? personOutline : folderOpenOutline}
                title={name}
                subtitle={description || t('aiPlatform.projects.emptyProject')}
                badge={`${agentIds.length} AI`}
                onPress={() => router.push('/projects/[projectId]', { projectId: id })}
              />
            ))}
          </RowsCard>
        ) : (
          <PlatformState
            icon={folderOpenOutline}
            title={t('aiPlatform.projects.empty')}
            description={t('aiPlatform.projects.emptyHint')}
            actionLabel={t('aiPlatform.projects.create')}
            onAction={create}
          />
        )}
      </PlatformContent>
    </PlatformScreen>
  )
}
