/*
 * Shows what the settings say about encryption, keys and screenshots, and a row for the profile's
 * password. That row is the only one that can be pressed; it hands over to the parent through
 * `onPassword`, and appears if accounts are configured.
 */
import { keyOutline, lockOpenOutline, phonePortraitOutline, shieldCheckmarkOutline } from 'ionicons/icons'

import { useTranslation } from '../../../i18n/index.ts'
import { useAuth } from '../../AuthProvider.tsx'
import css from './Card.module.css'
import { SettingsRow } from './SettingsRow.tsx'

export function DataProtection({ onPassword }: { onPassword: () => void }) {
  const { t } = useTranslation()
  const { user, configured } = useAuth()
  // A missing user counts as unprotected and gets the wording for setting a first password. `as
  // const` keeps the key parts literal, as in `profileRecovery.protectHint`.
  const words = user?.isProtected
    ? ({ action: 'changePasswordAction', hint: 'changePasswordHint' } as const)
    : ({ action: 'protectAction', hint: 'protectHint' } as const)

  return (
    <section>
      <h2 className={css.caption}>{t('settings.data')}</h2>
      <div className={css.card}>
        <SettingsRow icon={shieldCheckmarkOutline} title={t('settings.encryption')} />
        <SettingsRow icon={keyOutline} title={t('settings.keys')} />
        {configured && (
          <SettingsRow
            icon={user?.isProtected ? keyOutline : lockOpenOutline}
            title={t(`profileRecovery.${words.action}`)}
            subtitle={t(`profileRecovery.${words.hint}`)}
            onPress={onPassword}
          />
        )}
        <SettingsRow
          icon={phonePortraitOutline}
          title={t('settings.screenshots')}
          subtitle={t('settings.screenshotsHint')}
          accent="amber"
        />
      </div>
    </section>
  )
}
