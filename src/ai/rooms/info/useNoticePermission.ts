import { useState } from 'react'
import { useTranslation } from '../../../i18n/index.ts'
import { useAppAlert } from '../../../ui/index.ts'

/** Whether the system shows Talvek's notices; it is asked once, and says no by itself afterwards. */
export function useNoticePermission() {
  const { t } = useTranslation()
  const { showAlert } = useAppAlert()
  const [permission, setPermission] = useState(() => Notification.permission)

  async function ask() {
    const answer = await Notification.requestPermission()
    setPermission(answer)
    if (answer !== 'granted')
      showAlert(t('aiPlatform.room.notifications'), t('aiPlatform.room.notificationsDenied'))
  }
  return { isGranted: permission === 'granted', ask }
}
