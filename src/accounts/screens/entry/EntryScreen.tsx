import { shieldCheckmarkOutline } from 'ionicons/icons'

import { Redirect } from '../../../frame/navigation/index.ts'
import { Icon, Spinner } from '../../../frame/ui/index.ts'
import { useTranslation } from '../../../i18n/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import { WelcomePage } from '../parts/WelcomePage.tsx'
import { Wordmark } from '../parts/Wordmark.tsx'
import { EntryCard } from './EntryCard.tsx'
import css from './EntryScreen.module.css'

export function EntryScreen() {
  const { t } = useTranslation()
  const { user, loading, configured } = useAuth()

  if (loading) {
    return (
      <WelcomePage>
        <Spinner size={36} />
      </WelcomePage>
    )
  }
  if (user?.needsProfileName) return <Redirect to="/profile-onboarding" />
  if (user) return <Redirect to={user.needsPhoneOnboarding ? '/phone-onboarding' : '/chats'} />

  return (
    <WelcomePage>
      <div className={css.place}>
        <div className={css.entry}>
          <section className={css.introduction}>
            <Wordmark />
            <h1>{t('entry.title')}</h1>
            <p>{t('entry.subtitle')}</p>
            <p className={css.encryption}>
              <Icon icon={shieldCheckmarkOutline} />
              {t('welcome.encryption')}
            </p>
            {!configured && <p className={css.local}>{t('welcome.localMode')}</p>}
          </section>
          <EntryCard />
        </div>
      </div>
    </WelcomePage>
  )
}
