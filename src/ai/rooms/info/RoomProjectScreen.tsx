/*
 * Lists the person's projects, marks the one the room is linked to, and lets those with the right
 * link another or make a new one. Making one runs through the same linking step as tapping a row.
 * A single busy value covers both, so while either runs no row can be pressed.
 */
import { addOutline, folderOpenOutline, personOutline, shieldCheckmarkOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useConversation } from '../../../messaging/index.ts'
import { useIsInFront, useRouter } from '../../../page/navigation/index.ts'
import { Spinner } from '../../../ui/index.ts'
import { TextEditorSheet } from '../../../ui/sheets/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { AiProject } from '../../data/index.ts'
import {
  ActionRow,
  ListStillReading,
  NoteCard,
  PlatformContent,
  PlatformHeader,
  PlatformScreen,
  PrimaryButton,
  RowsCard,
  SectionTitle,
  useAlerts,
  useReading,
} from '../../kit/index.ts'
import { useRoomId } from '../useRoomId.ts'
import css from './RoomProjectScreen.module.css'

/**
 * Passed to the name field as its limit.
 */
const LONGEST_NAME = 80
/** Stands for the id of a project that is only being made. */
const NEW = 'new'

/** Chooses the project whose services a room's agents may use. */
export function RoomProjectScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  // A function, not a value, so it can be asked again after an await.
  const isInFront = useIsInFront()
  const { platform } = useAi()
  const roomId = useRoomId()
  // False while the conversation is unknown, so nothing can be changed until it is there.
  const canManage = !!useConversation(roomId)?.canManageAiProject
  const { tellFailure } = useAlerts()
  // The projects and the room are read together, so the list doesn't appear without its mark.
  const reading = useReading(async () => {
    const [projects, room] = await Promise.all([platform.listProjects(), platform.getRoom(roomId)])
    // Undefined for a room without a project or one that isn't found; no row is marked then.
    return { projects, current: room?.projectId }
  })
  // Undefined projects mean that reading isn't done or has failed; an empty list means there are
  // none, and gets its own hint.
  const { projects, current } = reading.value ?? {}
  // Empty when idle, NEW while a project is being made, otherwise the id of the project being
  // linked, whose row shows the spinner.
  const [busy, setBusy] = useState('')
  // Null keeps the sheet closed, while an empty text opens it with an empty field. It can't be
  // dismissed while something is busy.
  const [newName, setNewName] = useState<string | null>(null)

  // Used for a tapped row and for a project just made. If it fails, the screen stays and the rows
  // can be pressed again.
  async function link(id: string) {
    setBusy(id)
    try {
      await platform.assignRoomToProject(roomId, id)
      // Whoever has moved on to another screen meanwhile would otherwise be taken back from there.
      if (isInFront()) router.back()
    } catch (error) {
      tellFailure(t('aiPlatform.room.projectError'), error)
    }
    setBusy('')
  }

  // Two steps that can fail separately: without a project there is nothing to link, but a failed
  // link leaves the new project in the list, ready to be tapped.
  async function create() {
    setBusy(NEW)
    let project: AiProject
    try {
      // The sheet that submits is visible only while `newName` isn't null.
      project = await platform.createProject(newName!)
    } catch (error) {
      tellFailure(t('aiPlatform.projects.createError'), error)
      // `newName` is left as it is, so the sheet stays open with what was typed.
      return setBusy('')
    }
    // It is there now, whatever becomes of the link.
    reading.show({ projects: [...(projects ?? []), project], current })
    setNewName(null)
    // Changes `busy` from NEW to the project's id, which moves the spinner to its new row.
    await link(project.id)
  }

  return (
    <PlatformScreen>
      <PlatformHeader
        title={t('aiPlatform.room.project')}
        subtitle={t('aiPlatform.room.projectPickerHint')}
      />
      <PlatformContent>
        <NoteCard accent icon={shieldCheckmarkOutline}>
          {t('aiPlatform.room.projectAccessHint')}
        </NoteCard>
        {canManage && (
          <div className={css.create}>
            <PrimaryButton
              icon={addOutline}
              label={t('aiPlatform.projects.create')}
              onPress={() => setNewName('')}
            />
          </div>
        )}
        <SectionTitle>{t('aiPlatform.projects.yours')}</SectionTitle>
        {!projects && <ListStillReading again={reading.failed ? reading.again : undefined} />}
        {projects?.length === 0 && <p className={css.empty}>{t('aiPlatform.projects.emptyHint')}</p>}
        {!!projects?.length && (
          <RowsCard>
            {projects.map(({ id, name, isPersonal }) => {
              // The linked project can't be pressed, so it is never linked a second time from
              // here.
              const isCurrent = id === current
              return (
                <ActionRow
                  key={id}
                  icon={isPersonal ? personOutline : folderOpenOutline}
                  title={name}
                  subtitle={t(isCurrent ? 'aiPlatform.room.currentProject' : 'aiPlatform.room.linkProject')}
                  badge={isCurrent ? '✓' : undefined}
                  trailing={busy === id ? <Spinner /> : undefined}
                  onPress={canManage && !isCurrent && !busy ? () => void link(id) : undefined}
                />
              )
            })}
          </RowsCard>
        )}
      </PlatformContent>
      <TextEditorSheet
        oneLine
        visible={newName !== null}
        title={t('aiPlatform.projects.create')}
        description={t('aiPlatform.room.createAndLink')}
        placeholder={t('aiPlatform.projects.name')}
        submitLabel={t('aiPlatform.room.createAndLinkAction')}
        maxLength={LONGEST_NAME}
        busy={busy === NEW}
        value={newName ?? ''}
        onChangeText={setNewName}
        onClose={() => busy || setNewName(null)}
        onSubmit={() => void create()}
      />
    </PlatformScreen>
  )
}
