/*
 * Shows a temporary profile that already has its name one alert about setting a password, with a
 * way to the settings. A mark in the key-value store is read and written first; then the alert
 * follows after a short pause.
 */
import { useEffect } from 'react'
import { isTemporary, useAuth } from '../../../accounts/index.ts'
import { i18n } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { keyValue, storageKeys } from '../../../page/storage/index.ts'
import { useAppAlert } from '../../../ui/index.ts'

const PAUSE_MS = 700

/** Offers a new temporary profile a password: once for each profile on this computer. */
export function ProfilePasswordPrompt() {
  const { user, configured } = useAuth()
  const { showAlert } = useAppAlert()
  const router = useRouter()
  const unprotected = configured && user && isTemporary(user) && !user.needsProfileName
  // The effect depends on the id alone, so a new user object for the same profile doesn't start it
  // again.
  const userId = unprotected ? user.id : undefined

  useEffect(() => {
    if (!userId) return undefined
    let current = true
    let timer: ReturnType<typeof setTimeout> | undefined

    async function offer(key: string) {
      if ((await keyValue.get(key)) === '1') return
      // Written before the timer is set: if this rejects, the line below is never reached.
      await keyValue.set(key, '1')
      if (current) timer = setTimeout(ask, PAUSE_MS)
    }
    function ask() {
      const { t } = i18n
      showAlert(
        t('profileRecovery.newProfileTitle'),
        t('profileRecovery.newProfileHint'),
        [
          { text: t('profileRecovery.newProfileLater'), style: 'cancel' },
          { text: t('profileRecovery.newProfileAction'), onPress: () => router.push('/(tabs)/settings') },
        ],
        { tone: 'info', queueKey: 'profile-password' },
      )
    }

    offer(storageKeys.passwordOffered(userId)).catch(() => {}) // an offer that can't be remembered isn't made
    return () => {
      // The flag stops an offer that still waits for the store, clearTimeout one that is already
      // in its pause.
      current = false
      clearTimeout(timer)
    }
  }, [userId, showAlert, router])

  return null
}
