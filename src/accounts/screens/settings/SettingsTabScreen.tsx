import { useTranslation } from '../../../i18n/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import { Appearance } from './Appearance.tsx'
import { LinkPreviews } from './LinkPreviews.tsx'
import { ProfileCard } from './ProfileCard.tsx'
import css from './SettingsTabScreen.module.css'
import { SignOutButton } from './SignOutButton.tsx'

/** The signed-in person's own page: a tab, and a pane beside the chats of a wide window. */
export function SettingsTabScreen() {
  const { t } = useTranslation()
  const { configured } = useAuth()
  return (
    <div className={css.screen}>
      <div className={css.column}>
        <header>
          <h1>{t('settings.title')}</h1>
          <p>{t('settings.hint')}</p>
        </header>
        <ProfileCard />
        <LinkPreviews />
        <Appearance />
        {!configured && <p className={css.local}>{t('settings.localMode')}</p>}
        <SignOutButton />
        <footer>Talvek · {t('settings.closedBuild')}</footer>
      </div>
    </div>
  )
}
