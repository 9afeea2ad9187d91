/*
 * Deletes a project once the person has confirmed it. The press only opens the question; remove
 * runs from its answer, shows the button as busy and leads to the chats when the project is gone.
 */
import { trashOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useIsInFront, useRouter } from '../../../page/navigation/index.ts'
import { useAi } from '../../AiProvider.tsx'
import type { AiProject } from '../../data/index.ts'
import { PrimaryButton, useAlerts } from '../../kit/index.ts'

export function DeleteProjectButton({ project: { id, name } }: { project: AiProject }) {
  const { t } = useTranslation()
  const router = useRouter()
  const isInFront = useIsInFront()
  const { platform } = useAi()
  const { askBefore, tellFailure } = useAlerts()
  const [isDeleting, setIsDeleting] = useState(false)
  const action = t('aiPlatform.projects.deleteAction')

  async function remove() {
    setIsDeleting(true)
    try {
      await platform.deleteProject(id)
      // Asked after the wait, because the person may have gone to another screen meanwhile and
      // should not be pulled away from it.
      if (isInFront()) router.startOver('/chats')
    } catch (error) {
      // Only a failure frees the button for another try. After success it stays busy, as there is
      // no project left to delete.
      setIsDeleting(false)
      tellFailure(t('aiPlatform.projects.deleteError'), error)
    }
  }

  return (
    <PrimaryButton
      danger
      icon={trashOutline}
      label={action}
      busy={isDeleting}
      onPress={() =>
        askBefore(
          {
            title: t('aiPlatform.projects.deleteTitle'),
            message: t('aiPlatform.projects.deleteHint', { name }),
            action,
          },
          () => void remove(),
        )
      }
    />
  )
}
