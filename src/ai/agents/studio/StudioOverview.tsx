/*
 * Opens the studio with its main figures, a chart of revenue and the ways to the other sections.
 * The stats arrive ready from the dashboard; the helpers shared by the studio turn them into
 * amounts, bar heights and a line about agents. Pressing a way pushes its route, unlike the chips
 * above, which replace it.
 */
import { analyticsOutline, sparklesOutline, statsChartOutline, walletOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useRouter } from '../../../page/navigation/index.ts'
import { ActionRow, PlatformState, RowsCard, SectionTitle, SurfaceCard } from '../../kit/index.ts'
import { agentsLine, barHeights, money, pathOf, type StudioProps } from './figures.ts'
import css from './StudioOverview.module.css'

export function StudioOverview({ studio: { stats } }: StudioProps) {
  const { t } = useTranslation()
  const router = useRouter()
  // The ids are also the ends of translation keys. A rating of zero is taken as no rating yet and
  // shown as a dash.
  const figures = [
    { id: 'installs', value: stats.installs },
    { id: 'users', value: stats.activeUsers },
    { id: 'revenue', value: money(stats.grossRevenue) },
    { id: 'rating', value: stats.rating ? `★ ${stats.rating}` : '—' },
  ] as const
  // The ids must be sections, since pathOf makes the route from them: 'earnings' leads to
  // /creator/earnings.
  const ways = [
    { id: 'agents', icon: sparklesOutline, subtitle: agentsLine(t, stats) },
    { id: 'analytics', icon: analyticsOutline, subtitle: t('aiPlatform.creator.analyticsHint') },
    { id: 'earnings', icon: walletOutline, subtitle: money(stats.availableBalance) },
  ] as const
  // One height per revenue, in the same order; React reads the bare numbers as pixels.
  const bars = barHeights(stats.revenueSeries)

  // Only an empty series brings up the placeholder. A series of zeros still has bars, all at the
  // lowest height. The bars have no identity beyond their place, so the index is their key.
  return (
    <>
      <dl className={css.figures}>
        {figures.map(({ id, value }) => (
          <SurfaceCard key={id}>
            <dt>{t(`aiPlatform.creator.${id}`)}</dt>
            <dd>{value}</dd>
          </SurfaceCard>
        ))}
      </dl>
      <SectionTitle>{t('aiPlatform.creator.revenueChart')}</SectionTitle>
      <SurfaceCard>
        {bars.length > 0 ? (
          <div className={css.chart}>
            {bars.map((height, at) => (
              <i key={at} style={{ height }} />
            ))}
          </div>
        ) : (
          <div className={css.noChart}>
            <PlatformState
              icon={statsChartOutline}
              title={t('aiPlatform.creator.noStats')}
              description={t('aiPlatform.creator.noStatsHint')}
            />
          </div>
        )}
      </SurfaceCard>
      <SectionTitle>{t('aiPlatform.creator.manage')}</SectionTitle>
      <RowsCard>
        {ways.map(({ id, icon, subtitle }) => (
          <ActionRow
            key={id}
            icon={icon}
            title={t(`aiPlatform.creator.${id}`)}
            subtitle={subtitle}
            onPress={() => router.push(pathOf(id))}
          />
        ))}
      </RowsCard>
    </>
  )
}
