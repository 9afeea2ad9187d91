/*
 * Shows either a failure with a button for another try, or a waiting state. Callers look for a
 * value first, since `failed` may also be true while an older value is still there.
 */
import { cloudOfflineOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import type { Reading } from '../useReading.ts'
import { PlatformState } from './PlatformState.tsx'
import css from './StillReading.module.css'

/** Stands in for a screen whose data isn't there yet, or doesn't come. */
export function StillReading({ reading }: { reading: Pick<Reading<unknown>, 'failed' | 'again'> }) {
  // `failed` changes only when a try has ended, so after a press on the button the error stays
  // until the new answer comes.
  const { t } = useTranslation()
  return reading.failed ? (
    <PlatformState
      icon={cloudOfflineOutline}
      title={t('aiPlatform.states.error')}
      description={t('aiPlatform.states.errorHint')}
      actionLabel={t('aiPlatform.retry')}
      onAction={reading.again}
    />
  ) : (
    <div className={css.patient}>
      <PlatformState
        loading
        icon={cloudOfflineOutline}
        title={t('aiPlatform.states.loading')}
        description=""
      />
    </div>
  )
}
