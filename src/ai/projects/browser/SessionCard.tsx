/*
 * Shows one browser session with its status and the buttons to open and close it, leaving the work
 * itself to the callbacks.
 */
import { globeOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import type { BrowserSession } from '../../data/index.ts'
import { ActionRow, PrimaryButton, RowsCard } from '../../kit/index.ts'
import css from './SessionCard.module.css'

type Props = { session: BrowserSession; busy: boolean; onOpen: () => void; onClose: () => void }

/**
 * The busy flag covers opening and closing alike: the first button shows it, the second is merely
 * disabled. The status is also the end of a translation key, so a new status needs a text of its
 * own.
 */
export function SessionCard({ session: { name, site, status }, busy, onOpen, onClose }: Props) {
  const { t } = useTranslation()
  return (
    <RowsCard>
      <ActionRow
        icon={globeOutline}
        title={name}
        subtitle={site}
        trailing={
          <b className={css.status} data-status={status}>
            {t(`aiPlatform.browser.status.${status}`)}
          </b>
        }
      />
      <div className={css.buttons}>
        <PrimaryButton label={t('aiPlatform.browser.open')} busy={busy} onPress={onOpen} />
        <PrimaryButton secondary label={t('aiPlatform.browser.close')} disabled={busy} onPress={onClose} />
      </div>
    </RowsCard>
  )
}
