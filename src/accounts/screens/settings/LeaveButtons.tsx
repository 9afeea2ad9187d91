/*
 * Offers signing out and deleting everything from this device, each behind a confirmation that
 * names the consequence. A press only opens the alert; its destructive button starts the run
 * function of a useExit instance. That hook waits for the action, then goes to the start page, or
 * shows an alert if the action failed. Each button has its own instance, so busy state and failure
 * title stay apart.
 */
import { logOutOutline, trashOutline } from 'ionicons/icons'
import { useState } from 'react'

import { useTranslation, type TextKey } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { errorText } from '../../../ui/errorText.ts'
import { Button, useAppAlert } from '../../../ui/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import { isTemporary } from '../../temporary.ts'
import css from './LeaveButtons.module.css'

/** The two ways out: one can come back from the first. */
export function LeaveButtons({ onPassword }: { onPassword: () => void }) {
  const { t } = useTranslation()
  const { user, signOut, deleteEverythingFromDevice } = useAuth()
  const { showAlert } = useAppAlert()
  const leaving = useExit(signOut, 'profileRecovery.signOutFailedTitle')
  const deleting = useExit(deleteEverythingFromDevice, 'profileRecovery.deleteDeviceFailedTitle')
  const temporary = !!user && isTemporary(user)
  // True for a profile with a phone but no protection. It picks the warning about the missing
  // backup and adds the button that opens the password dialog.
  const hasOnlyPhone = !!user?.phone && !user.isProtected

  function askToLeave() {
    // Temporary is asked first and wins: a temporary user who also has an unprotected phone reads
    // the temporary hint, yet still gets the protect button, which depends on hasOnlyPhone alone.
    const consequence = temporary
      ? 'profileRecovery.signOutTemporaryHint'
      : hasOnlyPhone
        ? 'phoneAuth.signOutNoBackup'
        : 'profileRecovery.signOutHint'
    showAlert(t('profileRecovery.signOutTitle'), t(consequence), [
      { text: t('common.cancel'), style: 'cancel' },
      ...(hasOnlyPhone ? [{ text: t('profileRecovery.protectAction'), onPress: onPassword }] : []),
      { text: t('profileRecovery.signOutConfirm'), style: 'destructive', onPress: () => void leaving.run() },
    ])
  }

  function askToDelete() {
    // Holds only the end of the key; the profileRecovery prefix is added in the call below.
    const consequence = temporary ? 'deleteDeviceTemporaryHint' : 'deleteDeviceHint'
    showAlert(t('profileRecovery.deleteDeviceTitle'), t(`profileRecovery.${consequence}`), [
      { text: t('common.cancel'), style: 'cancel' },
      {
        text: t('profileRecovery.deleteDeviceConfirm'),
        style: 'destructive',
        onPress: () => void deleting.run(),
      },
    ])
  }

  return (
    <div className={css.buttons}>
      <Button look="muted" icon={logOutOutline} busy={leaving.isBusy} onPress={askToLeave}>
        {t('settings.signOut')}
      </Button>
      <Button
        look="muted"
        icon={trashOutline}
        busy={deleting.isBusy}
        className={css.delete}
        onPress={askToDelete}
      >
        {t('profileRecovery.deleteDeviceAction')}
      </Button>
    </div>
  )
}

function useExit(exit: () => Promise<void>, failedTitle: TextKey) {
  const { t } = useTranslation()
  const { showAlert } = useAppAlert()
  const router = useRouter()
  const [isBusy, setIsBusy] = useState(false)

  async function run() {
    setIsBusy(true)
    try {
      await exit()
      // Reached only after the exit has resolved. A rejection skips it, so the person stays on
      // this page and reads why.
      router.replace('/')
    } catch (error) {
      showAlert(t(failedTitle), errorText(error, t('welcome.errorGeneric')))
    }
    // Stands after the catch and so runs on both paths; after a failure the button can be pressed
    // again.
    setIsBusy(false)
  }
  return { isBusy, run }
}
