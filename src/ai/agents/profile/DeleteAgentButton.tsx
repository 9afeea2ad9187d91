/*
 * Offers to delete one's own agent: a press asks first, and only the confirmed answer runs the
 * deletion. Afterwards the person is led to the list of agents; a failure is told and leaves them
 * where they are.
 */
import { trashOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useIsInFront, useRouter } from '../../../page/navigation/index.ts'
import { useAi } from '../../AiProvider.tsx'
import { PrimaryButton, useAlerts } from '../../kit/index.ts'

export function DeleteAgentButton({ agentId, name }: { agentId: string; name: string }) {
  const { t } = useTranslation()
  const router = useRouter()
  const isInFront = useIsInFront()
  const { platform } = useAi()
  const { askBefore, tellFailure } = useAlerts()
  const [isDeleting, setIsDeleting] = useState(false)

  async function remove() {
    setIsDeleting(true)
    try {
      await platform.deleteCustomAgent(agentId)
      // Asked after the wait, since the person may have gone elsewhere meanwhile and must not be
      // pulled away. If there is no /agents to go back to, this page is replaced by it.
      if (isInFront() && !router.backTo('/agents')) router.replace('/agents')
    } catch (error) {
      // Lifted on failure alone, so that another try is possible; after a success the button stays
      // busy.
      setIsDeleting(false)
      tellFailure(t('aiPlatform.agent.deleteError'), error)
    }
  }
  const question = {
    title: t('aiPlatform.agent.deleteTitle'),
    message: t('aiPlatform.agent.deleteHint', { name }),
    action: t('aiPlatform.agent.delete'),
  }

  return (
    <PrimaryButton
      danger
      icon={trashOutline}
      label={t('aiPlatform.agent.delete')}
      busy={isDeleting}
      onPress={() => askBefore(question, () => void remove())}
    />
  )
}
