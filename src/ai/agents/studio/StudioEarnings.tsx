/*
 * Shows what a creator has earned: the balance, then how revenue is split between platform and
 * creator. Percentages come from the marketplace config and amounts from the stats, both read by
 * the dashboard.
 */
import { walletOutline } from 'ionicons/icons'
import { useTranslation } from '../../../i18n/index.ts'
import { useAppAlert } from '../../../ui/index.ts'
import { PrimaryButton, SectionTitle, SurfaceCard } from '../../kit/index.ts'
import { FigureRows } from './FigureRows.tsx'
import { money, type StudioProps } from './figures.ts'
import css from './StudioEarnings.module.css'

export function StudioEarnings({ studio: { stats, config } }: StudioProps) {
  const { t } = useTranslation()
  const { showAlert } = useAppAlert()
  // Withdrawing moves no money: the button only opens a notice about payouts.
  const explain = () =>
    showAlert(t('aiPlatform.preview.title'), t('aiPlatform.preview.payout'), undefined, { tone: 'warning' })

  // Nothing is calculated here. A share of 80 percent and revenue of 40 read "80% · 40.00 €", and
  // the two agree only as far as the service's numbers do.
  return (
    <>
      <div className={css.balance}>
        <SurfaceCard accent>
          <p>{t('aiPlatform.creator.available')}</p>
          <b>{money(stats.availableBalance)}</b>
          <PrimaryButton icon={walletOutline} label={t('aiPlatform.creator.withdraw')} onPress={explain} />
        </SurfaceCard>
      </div>
      <SectionTitle>{t('aiPlatform.creator.split')}</SectionTitle>
      <FigureRows
        rows={[
          [t('aiPlatform.creator.gross'), money(stats.grossRevenue)],
          [t('aiPlatform.creator.fee'), `${config.platformFeePercent}%`],
          [
            t('aiPlatform.creator.yours'),
            `${config.creatorRevenuePercent}% · ${money(stats.creatorRevenue)}`,
          ],
        ]}
      />
      <p className={css.note}>{t('aiPlatform.creator.billingHint')}</p>
    </>
  )
}
