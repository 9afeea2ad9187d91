/*
 * The page around the phone contacts panel, for signed-in people only.
 */
import { useAuth } from '../../accounts/index.ts'
import { useTranslation } from '../../i18n/index.ts'
import { Page } from '../../page/layout/Page.tsx'
import { Redirect } from '../../page/navigation/index.ts'
import { PhoneContactsPanel } from './PhoneContactsPanel.tsx'

export function PhoneContactsScreen() {
  const { t } = useTranslation()
  const { user, loading } = useAuth()
  // While loading, a missing user may only mean that the session isn't known yet, so the redirect
  // waits.
  if (!loading && !user) return <Redirect to="/" />
  return (
    <Page title={t('phoneAuth.contactsManage')}>
      <PhoneContactsPanel />
    </Page>
  )
}
