/*
 * Settings rows for the phone number, phone contacts, this device and linking another one. The row
 * for this device is plain text, while the others open their own screens.
 */
import { callOutline, desktopOutline, peopleOutline, phonePortraitOutline } from 'ionicons/icons'

import { useTranslation } from '../../../i18n/index.ts'
import { PHONE_AUTH_ENABLED, useRouter } from '../../../page/navigation/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import css from './Card.module.css'
import { SettingsRow } from './SettingsRow.tsx'

export function DeviceAndSignIn() {
  const { t } = useTranslation()
  // The number decides two things below: it replaces the title of the phone row, and it brings up
  // the contacts row. That second row asks for the number alone, so it shows even with
  // `PHONE_AUTH_ENABLED` off.
  const { user } = useAuth()
  const router = useRouter()

  return (
    <section>
      <h2 className={css.caption}>{t('settings.device')}</h2>
      <div className={css.card}>
        {PHONE_AUTH_ENABLED && (
          <SettingsRow
            icon={callOutline}
            title={user?.phone ?? t('phoneAuth.linkTitle')}
            subtitle={t('phoneAuth.linkHint')}
            onPress={() => router.push('/phone-link')}
          />
        )}
        {user?.phone && (
          <SettingsRow
            icon={peopleOutline}
            title={t('phoneAuth.contactsManage')}
            onPress={() => router.push('/phone-contacts')}
          />
        )}
        <SettingsRow icon={phonePortraitOutline} title={t('settings.thisDevice')} />
        <SettingsRow
          icon={desktopOutline}
          title={t('deviceLink.settingsTitle')}
          subtitle={t('deviceLink.settingsHint')}
          onPress={() => router.push('/device-link')}
        />
      </div>
    </section>
  )
}
