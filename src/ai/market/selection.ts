/*
 * Filters the marketplace by tab, category and search text, and sorts what is left. The option
 * lists here also define the types of a wish.
 */
import type { Translate } from '../../i18n/index.ts'
import { AGENT_CATEGORY_OPTIONS, type AgentListing } from '../data/index.ts'
import { localizedAgentDescription, localizedAgentName } from '../kit/index.ts'

export const tabs = ['ruvo', 'community', 'mine'] as const
export type MarketTab = (typeof tabs)[number]

export const categories = ['all', ...AGENT_CATEGORY_OPTIONS] as const
export type Category = (typeof categories)[number]

export type Wish = { tab: MarketTab; category: Category; search: string }

/**
 * Tabs may overlap: one's own published listing belongs to community and to mine. Status matters
 * for community alone.
 */
const belongs: Record<MarketTab, (listing: AgentListing) => boolean> = {
  ruvo: ({ official }) => official,
  community: ({ official, status }) => !official && status === 'published',
  mine: ({ creatorId }) => creatorId === 'self',
}

/** What somebody looks for, the best first. */
export function select(
  listings: readonly AgentListing[],
  { tab, category, search }: Wish,
  { t, language }: { t: Translate; language: string },
): AgentListing[] {
  // Matched as one piece, spaces included, against the localized name and description in lower
  // case.
  const sought = search.toLowerCase()
  const tells = ({ agentTemplateId: id, title, subtitle }: AgentListing) =>
    `${localizedAgentName(t, id, title)} ${localizedAgentDescription(t, id, subtitle)}`.toLowerCase()
  // Built once for the whole sort. Featured listings go first, since 1 - 0 is positive when only b
  // is featured; equal ones follow by title in the order of the language.
  const order = new Intl.Collator(language)
  return listings
    .filter(
      (listing) =>
        belongs[tab](listing) &&
        (category === 'all' || listing.category === category) &&
        tells(listing).includes(sought),
    )
    .toSorted((a, b) => Number(!!b.featured) - Number(!!a.featured) || order.compare(a.title, b.title))
}
