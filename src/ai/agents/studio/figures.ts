/*
 * Holds what the studio's views share: the sections and their routes, the shape of the data they
 * get, and the ways figures are written or scaled.
 */
import type { Translate } from '../../../i18n/index.ts'
import type { AgentDraft, CreatorStats, MarketplaceConfig } from '../../data/index.ts'

export const SECTIONS = ['overview', 'agents', 'analytics', 'earnings'] as const
export type Section = (typeof SECTIONS)[number]

/** What a studio tells of itself. */
export type Studio = { stats: CreatorStats; config: MarketplaceConfig; drafts: readonly AgentDraft[] }
export type StudioProps = { studio: Studio }

/**
 * The overview has no segment of its own; it lives at /creator.
 */
export const pathOf = (section: Section) => (section === 'overview' ? '/creator' : `/creator/${section}`)

export const money = (amount: number) => `${amount.toFixed(2)} €`

const HIGHEST_BAR = 105
const LOWEST_BAR = 12

/**
 * Scales to the largest revenue: 5, 0, 10 become 52.5, 12 and 105, the zero being lifted so that
 * its bar stays visible.
 */
export function barHeights(series: readonly number[]): number[] {
  // The 1 keeps zeros from being divided by zero, and a lone 0.5 from filling the chart.
  const most = Math.max(1, ...series)
  return series.map((value) => Math.max(LOWEST_BAR, (value / most) * HIGHEST_BAR))
}

export const agentsLine = (t: Translate, stats: CreatorStats) =>
  [
    `${stats.publishedAgents} ${t('aiPlatform.creator.published')}`,
    `${stats.drafts} ${t('aiPlatform.creator.drafts', { count: stats.drafts })}`,
  ].join(' · ')
