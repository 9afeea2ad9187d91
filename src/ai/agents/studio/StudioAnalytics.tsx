/*
 * Shows how a creator's agents perform: the number of tasks done, then rating, users and installs
 * as rows. All of it comes from the stats the dashboard has read.
 */
import { checkmarkDoneOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { Icon } from '../../../ui/index.ts'
import { SectionTitle, SurfaceCard } from '../../kit/index.ts'
import { FigureRows } from './FigureRows.tsx'
import type { StudioProps } from './figures.ts'
import css from './StudioAnalytics.module.css'

export function StudioAnalytics({ studio: { stats } }: StudioProps) {
  const { t, language } = useTranslation()
  // The task count is written in the digits and grouping of the app's language, while the
  // translation gets the plain number to choose its wording. A rating of 4.5 reads "4.5 / 5"; one
  // of zero reads "0 / 5", where the overview shows a dash.
  return (
    <>
      <SectionTitle>{t('aiPlatform.creator.performance')}</SectionTitle>
      <SurfaceCard>
        <div className={css.tasks}>
          <Icon icon={checkmarkDoneOutline} size={26} />
          <b>{stats.tasks.toLocaleString(language)}</b>
          {t('aiPlatform.creator.tasks', { count: stats.tasks })}
        </div>
      </SurfaceCard>
      <SectionTitle>{t('aiPlatform.creator.quality')}</SectionTitle>
      <FigureRows
        rows={[
          [t('aiPlatform.creator.rating'), `${stats.rating} / 5`],
          [t('aiPlatform.creator.users'), `${stats.activeUsers}`],
          [t('aiPlatform.creator.installs'), `${stats.installs}`],
        ]}
      />
    </>
  )
}
