import { useTranslation } from '../../i18n/index.ts'
import { errorText } from '../../ui/errorText.ts'
import { useAppAlert } from '../../ui/index.ts'

/** What went wrong, and the last question before something is gone. */
export function useAlerts() {
  const { t } = useTranslation()
  const { showAlert } = useAppAlert()
  const danger = { tone: 'danger' } as const

  return {
    showAlert,
    /** `otherwise` where the error has no sentence of its own. */
    tellFailure: (title: string, error: unknown, otherwise = t('aiPlatform.states.errorHint')) =>
      showAlert(title, errorText(error, otherwise), undefined, danger),

    askBefore: (question: { title: string; message: string; action: string }, onPress: () => void) =>
      showAlert(
        question.title,
        question.message,
        [
          { text: t('aiPlatform.cancel'), style: 'cancel' },
          { text: question.action, style: 'destructive', onPress },
        ],
        danger,
      ),
  }
}
