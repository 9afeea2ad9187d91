/*
 * Decides what a visitor sees first: a spinner while `loading` is set, a redirect for somebody
 * signed in, or the introduction beside a way in. The checks run in that order, so the form is
 * drawn only once there is known to be no user. `PHONE_AUTH_ENABLED` then chooses between the
 * plain card and the tabbed one, which is loaded on demand.
 */
import { shieldCheckmarkOutline } from 'ionicons/icons'
import { lazy, Suspense } from 'react'

import { useTranslation } from '../../../i18n/index.ts'
import { PHONE_AUTH_ENABLED, Redirect } from '../../../page/navigation/index.ts'
import { Wordmark } from '../../../ui/brand/Wordmark.tsx'
import { Icon, Spinner } from '../../../ui/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import { WelcomePage } from '../parts/WelcomePage.tsx'
import { EntryCard } from './EntryCard.tsx'
import css from './EntryScreen.module.css'

// Nothing of it comes along with the door that most people know.
const EntryWays = lazy(async () => ({ default: (await import('./EntryWays.tsx')).EntryWays }))

export function EntryScreen() {
  const { t } = useTranslation()
  const { user, loading, configured } = useAuth()

  // Has to come before the check on `user`: a missing user means nothing yet, and the form could
  // flash up for somebody already signed in.
  if (loading) {
    return (
      <WelcomePage>
        <Spinner size={36} />
      </WelcomePage>
    )
  }
  if (user) {
    // A missing profile name goes first: a user who needs both steps is sent to
    // '/profile-onboarding', and `next` counts only when the name is there.
    const next = user.needsPhoneOnboarding ? '/phone-onboarding' : '/chats'
    return (
      <WelcomePage>
        <Redirect to={user.needsProfileName ? '/profile-onboarding' : next} />
      </WelcomePage>
    )
  }

  return (
    <WelcomePage>
      <div className={css.place}>
        <div className={css.entry}>
          <section className={css.introduction}>
            <Wordmark />
            <h1>{t('entry.title')}</h1>
            <p>{t(PHONE_AUTH_ENABLED ? 'phoneAuth.subtitle' : 'entry.subtitle')}</p>
            <p className={css.encryption}>
              <Icon icon={shieldCheckmarkOutline} />
              {t('welcome.encryption')}
            </p>
            {!configured && <p className={css.local}>{t('welcome.localMode')}</p>}
          </section>
          {PHONE_AUTH_ENABLED ? (
            <Suspense>
              <EntryWays />
            </Suspense>
          ) : (
            <EntryCard />
          )}
        </div>
      </div>
    </WelcomePage>
  )
}
