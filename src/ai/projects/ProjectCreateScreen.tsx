/*
 * Takes a name, has the platform create a project with it, and then puts the new project's screen
 * in place of this one. The typed name and the flag for a running request are its state, and both
 * the button and Enter lead to the same function. While a request runs the field is read-only, and
 * after a failure the form is usable again with its text kept.
 */
import { folderOpenOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../i18n/index.ts'
import { useRouter } from '../../page/navigation/index.ts'
import { useAi } from '../AiProvider.tsx'
import {
  NoteCard,
  PlatformContent,
  PlatformField,
  PlatformHeader,
  PlatformScreen,
  PrimaryButton,
  useAlerts,
} from '../kit/index.ts'
import css from './ProjectCreateScreen.module.css'

export function ProjectCreateScreen() {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  const { tellFailure } = useAlerts()
  const [name, setName] = useState('')
  const [isCreating, setIsCreating] = useState(false)
  // Enter goes by this, while the button gets the two halves apart as disabled and busy. A name of
  // spaces trims to nothing and doesn't count.
  const canCreate = !!name.trim() && !isCreating

  async function create() {
    setIsCreating(true)
    try {
      const { id } = await platform.createProject(name)
      // Replacing keeps the finished form out of the way back.
      router.replace('/projects/[projectId]', { projectId: id })
    } catch (error) {
      tellFailure(t('aiPlatform.projects.createError'), error)
      // Reset after a failure alone: on success the form stays busy until it is replaced, so a
      // second press can't make a second project.
      setIsCreating(false)
    }
  }

  return (
    <PlatformScreen>
      <PlatformHeader title={t('aiPlatform.projects.create')} />
      <PlatformContent>
        <NoteCard accent icon={folderOpenOutline} title={t('aiPlatform.projects.createTitle')}>
          {t('aiPlatform.projects.createHint')}
        </NoteCard>
        <div className={css.name}>
          <PlatformField
            autoFocus
            label={t('aiPlatform.projects.name')}
            placeholder={t('aiPlatform.projects.name')}
            value={name}
            readOnly={isCreating}
            onChangeText={setName}
            onKeyDown={({ key, nativeEvent }) => {
              // An Enter that only accepts a suggestion of an input method must not create
              // anything.
              if (key === 'Enter' && !nativeEvent.isComposing && canCreate) void create()
            }}
          />
        </div>
        <PrimaryButton
          icon={folderOpenOutline}
          label={t('aiPlatform.projects.createAction')}
          disabled={!name.trim()}
          busy={isCreating}
          onPress={() => void create()}
        />
      </PlatformContent>
    </PlatformScreen>
  )
}
