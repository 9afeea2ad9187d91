import { trashOutline } from 'ionicons/icons'
import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { useAppAlert } from '../../../ui/index.ts'
import { useAi } from '../../AiProvider.tsx'
import { PrimaryButton } from '../../kit/index.ts'

export function DeleteAgentButton({ agentId, name }: { agentId: string; name: string }) {
  const { t } = useTranslation()
  const router = useRouter()
  const { platform } = useAi()
  const { showAlert } = useAppAlert()
  const [isDeleting, setIsDeleting] = useState(false)
  const danger = { tone: 'danger' } as const

  async function remove() {
    setIsDeleting(true)
    try {
      await platform.deleteCustomAgent(agentId)
      if (!router.backTo('/agents')) router.replace('/agents')
    } catch (error) {
      setIsDeleting(false)
      const message = errorText(error, t('aiPlatform.states.errorHint'))
      showAlert(t('aiPlatform.agent.deleteError'), message, undefined, danger)
    }
  }
  const ask = () =>
    showAlert(
      t('aiPlatform.agent.deleteTitle'),
      t('aiPlatform.agent.deleteHint', { name }),
      [
        { text: t('aiPlatform.cancel'), style: 'cancel' },
        { text: t('aiPlatform.agent.delete'), style: 'destructive', onPress: () => void remove() },
      ],
      danger,
    )

  return (
    <PrimaryButton
      danger
      icon={trashOutline}
      label={t('aiPlatform.agent.delete')}
      busy={isDeleting}
      onPress={ask}
    />
  )
}
