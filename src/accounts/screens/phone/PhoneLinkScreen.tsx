/*
 * A page around the phone panel in its linking mode. People who aren't signed in go to the start,
 * and with the feature off, those who are go to settings. While the user loads, the column stays
 * empty.
 */
import { useTranslation } from '../../../i18n/index.ts'
import { Page } from '../../../page/layout/Page.tsx'
import { PHONE_AUTH_ENABLED, Redirect } from '../../../page/navigation/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import { PhoneAuthPanel } from './PhoneAuthPanel.tsx'
import css from './PhoneLinkScreen.module.css'

/** Gives the signed-in profile a phone number. */
export function PhoneLinkScreen() {
  const { t } = useTranslation()
  const { user, loading } = useAuth()
  if (!loading && !user) return <Redirect to="/" />
  if (!PHONE_AUTH_ENABLED) return <Redirect to={user ? '/(tabs)/settings' : '/'} />
  // The key gives another user a fresh panel, whose sign-in is bound to one user id.
  return (
    <Page title={t('phoneAuth.linkTitle')}>
      <div className={css.column}>{user && <PhoneAuthPanel link key={user.id} />}</div>
    </Page>
  )
}
