/*
 * A single button that signs out after a confirmation. The press opens an alert whose text depends
 * on the user, its destructive action runs leave, and success leads to the start page.
 */
import { logOutOutline } from 'ionicons/icons'
import { useState } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { Button, useAppAlert } from '../../../ui/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import { isTemporary } from '../../temporary.ts'

export function SignOutButton() {
  const { t } = useTranslation()
  const { user, signOut } = useAuth()
  const { showAlert } = useAppAlert()
  const router = useRouter()
  const [isBusy, setIsBusy] = useState(false)

  async function leave() {
    setIsBusy(true)
    try {
      await signOut()
      router.replace('/')
    } catch (error) {
      // An Error shows its own message as it is; any other thrown value gets the general text.
      const reason = error instanceof Error ? error.message : t('welcome.errorGeneric')
      showAlert(t('profileRecovery.signOutFailedTitle'), reason)
    }
    setIsBusy(false)
  }

  function ask() {
    // Temporary users are told so first, even if they have a phone. An unprotected phone profile
    // is warned about the missing backup, and everyone else, including no user, gets the ordinary
    // hint.
    const consequence =
      user && isTemporary(user)
        ? 'profileRecovery.signOutTemporaryHint'
        : user?.phone && !user.isProtected
          ? 'phoneAuth.signOutNoBackup'
          : 'profileRecovery.signOutHint'
    showAlert(t('profileRecovery.signOutTitle'), t(consequence), [
      { text: t('common.cancel'), style: 'cancel' },
      { text: t('profileRecovery.signOutConfirm'), style: 'destructive', onPress: () => void leave() },
    ])
  }

  return (
    <Button look="muted" icon={logOutOutline} busy={isBusy} onPress={ask}>
      {t('settings.signOut')}
    </Button>
  )
}
