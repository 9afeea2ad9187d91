/*
 * Tells the person whether the chats can be recovered, with a title and a text that follow the
 * state of the profile.
 */
import { informationCircleOutline } from 'ionicons/icons'

import { useTranslation, type TextKey } from '../../../i18n/index.ts'
import { Icon } from '../../../ui/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import type { AuthUser } from '../../types.ts'
import css from './RecoveryNotice.module.css'

/** What happens to one's chats when this computer is lost. */
export function RecoveryNotice() {
  const { t } = useTranslation()
  const { user } = useAuth()
  return (
    <section className={css.notice}>
      <Icon icon={informationCircleOutline} size={22} />
      <div>
        <h2>{t(user?.isProtected ? 'profileRecovery.protectedTitle' : 'settings.recoveryTitle')}</h2>
        <p>{t(textFor(user))}</p>
      </div>
    </section>
  )
}

function textFor(user: AuthUser | null): TextKey {
  // Protection is asked first, so a phone changes the text in both branches: with protection it
  // speaks of password login, without it of the backup.
  if (user?.isProtected) return user.phone ? 'phoneAuth.passwordLoginHint' : 'profileRecovery.protectedHint'
  return user?.phone ? 'phoneAuth.backupHint' : 'settings.recoveryHint'
}
