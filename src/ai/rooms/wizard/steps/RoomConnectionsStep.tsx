/*
 * The step where a room gets a project, or none, and where one sees which connections the plan
 * asks for. Projects, connections and plan come from the wizard's state, and choosing a project
 * goes back to it. The cards are split into recommended and other ones, and a press depends on the
 * project: with one it opens that connection's screen, without one it first offers to create a
 * project. Only the name being typed for a new project is kept here.
 */
import {
  chatbubbleOutline,
  folderOpenOutline,
  personOutline,
  shieldCheckmarkOutline,
  warningOutline,
} from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../../i18n/index.ts'
import { useRouter } from '../../../../page/navigation/index.ts'
import { TextEditorSheet } from '../../../../ui/sheets/index.ts'
import type { ProjectConnection } from '../../../data/index.ts'
import { AppChip, SectionTitle, NoteCard } from '../../../kit/index.ts'
import { connectionScreen } from '../../../projects/connections/connectionScreen.ts'
import { connectionChoices } from '../connectionChoices.ts'
import { ConnectionCard } from './ConnectionCard.tsx'
import type { StepProps } from './props.ts'
import css from './RoomConnectionsStep.module.css'

const LONGEST_NAME = 80

export function RoomConnectionsStep({ wizard, state }: StepProps) {
  const { t } = useTranslation()
  const router = useRouter()
  // Two things in one: null means the sheet is closed, while an empty string means it is open with
  // nothing typed yet. A check for truthiness would confuse them.
  const [newProject, setNewProject] = useState<string | null>(null)
  const { projects, projectId, connections, plan, busy } = state
  // Before connections are read the catalog still fills the lists, so cards appear at once. If the
  // catalog holds A, B and C, the project has A and the plan asks for B, then B is recommended and
  // A and C are the others.
  const { recommended, others } = connectionChoices(connections ?? [], projectId, plan?.connectionTypes ?? [])

  // Called only from the open sheet, when the name isn't null. The sheet closes only if the wizard
  // reports success; otherwise it stays with the typed name for another try.
  async function addProject() {
    if (await wizard.addProject(newProject!)) setNewProject(null)
  }
  // `includes` compares by identity, which holds because the cards are drawn from the very lists
  // that `connectionChoices` returned in this render. `isRead` is false until connections have
  // arrived, as entries from the catalog alone say nothing about their state.
  const card = (connection: ProjectConnection) => (
    <ConnectionCard
      key={connection.id}
      connection={connection}
      isRead={!!connections}
      recommended={recommended.includes(connection)}
      onPress={() =>
        projectId ? router.push(connectionScreen(connection.type, projectId)) : setNewProject('')
      }
    />
  )

  // An empty project id stands for going without a project: it marks the first chip and brings up
  // the warning in place of the confirming note. While the wizard is busy with anything, the sheet
  // can't be closed.
  return (
    <>
      <h2 className={css.title}>{t('aiPlatform.create.connectionsTitle')}</h2>
      <p className={css.hint}>{t('aiPlatform.create.connectionsHint')}</p>
      <SectionTitle>{t('aiPlatform.create.connectionWorkspace')}</SectionTitle>
      <div className={css.projects}>
        <AppChip
          icon={chatbubbleOutline}
          label={t('aiPlatform.create.withoutProject')}
          active={!projectId}
          onPress={() => wizard.chooseProject('')}
        />
        {projects.map(({ id, name, isPersonal }) => (
          <AppChip
            key={id}
            icon={isPersonal ? personOutline : folderOpenOutline}
            label={name}
            active={id === projectId}
            onPress={() => wizard.chooseProject(id)}
          />
        ))}
      </div>
      {projectId ? (
        <NoteCard icon={shieldCheckmarkOutline} tone="success">
          {t('aiPlatform.create.selectedProjectHint')}
        </NoteCard>
      ) : (
        <NoteCard
          accent
          icon={warningOutline}
          tone="warning"
          title={t('aiPlatform.create.withoutProjectTitle')}
        >
          {t('aiPlatform.create.withoutProjectWarning')}
        </NoteCard>
      )}
      {recommended.length > 0 && (
        <>
          <SectionTitle>{t('aiPlatform.create.recommendedConnections')}</SectionTitle>
          <div className={css.cards}>{recommended.map(card)}</div>
        </>
      )}
      {others.length > 0 && (
        <>
          <SectionTitle>{t('aiPlatform.create.allConnections')}</SectionTitle>
          <div className={css.cards}>{others.map(card)}</div>
        </>
      )}
      <TextEditorSheet
        oneLine
        visible={newProject !== null}
        title={t('aiPlatform.projects.create')}
        description={t('aiPlatform.projects.createHint')}
        placeholder={t('aiPlatform.projects.name')}
        submitLabel={t('aiPlatform.projects.createAction')}
        maxLength={LONGEST_NAME}
        busy={busy === 'addingProject'}
        value={newProject ?? ''}
        onChangeText={setNewProject}
        onClose={() => busy || setNewProject(null)}
        onSubmit={() => void addProject()}
      />
    </>
  )
}
