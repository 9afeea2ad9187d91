import { globeOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { Icon } from '../../../ui/index.ts'
import type { BrowserSession } from '../../data/index.ts'
import { PrimaryButton, SurfaceCard } from '../../kit/index.ts'
import css from './SessionCard.module.css'

type Props = { session: BrowserSession; busy: boolean; onOpen: () => void; onClose: () => void }

export function SessionCard({ session: { name, site, status }, busy, onOpen, onClose }: Props) {
  const { t } = useTranslation()
  return (
    <SurfaceCard>
      <div className={css.session}>
        <span className={css.tile}>
          <Icon icon={globeOutline} />
        </span>
        <div className={css.words}>
          <b className={css.name}>{name}</b>
          <small className={css.site}>{site}</small>
        </div>
        <i data-status={status}>{t(`aiPlatform.browser.status.${status}`)}</i>
      </div>
      <div className={css.buttons}>
        <PrimaryButton label={t('aiPlatform.browser.open')} busy={busy} onPress={onOpen} />
        <PrimaryButton secondary label={t('aiPlatform.browser.close')} disabled={busy} onPress={onClose} />
      </div>
    </SurfaceCard>
  )
}
