/*
 * Lets a person rename a project in a sheet. The typed text lives here until the sheet closes;
 * saving sends it trimmed and passes the project that comes back to the parent.
 */
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { TextEditorSheet } from '../../../ui/sheets/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { AiProject } from '../../data/index.ts'
import { useAlerts } from '../../kit/index.ts'

type Props = {
  project: AiProject
  visible: boolean
  onClose: () => void
  onRenamed: (project: AiProject) => void
}

export function RenameProjectSheet({ project, visible, onClose, onRenamed }: Props) {
  const { t } = useTranslation()
  const { platform } = useAi()
  const { tellFailure } = useAlerts()
  // Undefined means nothing was typed yet, and the sheet shows the project's name. An emptied
  // field is '' and stays empty, because ?? does not replace it.
  const [typed, setTyped] = useState<string>()
  const [isBusy, setIsBusy] = useState(false)
  const name = typed ?? project.name

  function close() {
    // Forgets the draft, so the next opening starts from the current name.
    setTyped(undefined)
    onClose()
  }

  async function save() {
    // The same name, apart from spaces around it, closes the sheet without a request.
    if (name.trim() === project.name) return close()
    setIsBusy(true)
    try {
      // Closing comes after the answer, so a failed rename leaves the sheet open with the text
      // still in it.
      onRenamed(await platform.renameProject(project.id, name.trim()))
      close()
    } catch (error) {
      tellFailure(t('aiPlatform.projects.renameError'), error)
    }
    setIsBusy(false)
  }

  return (
    <TextEditorSheet
      visible={visible}
      title={t('aiPlatform.projects.renameTitle')}
      description={t('aiPlatform.projects.renameDescription')}
      placeholder={t('aiPlatform.projects.name')}
      submitLabel={t('aiPlatform.projects.renameSave')}
      busy={isBusy}
      maxLength={80}
      oneLine
      value={name}
      onChangeText={setTyped}
      onClose={close}
      onSubmit={() => void save()}
    />
  )
}
