/*
 * Merges three sources into one market: published rows joined to their agent templates, the
 * built-in listings, and the asker's own drafts that are on offer. The order of merging matters,
 * because the first source that holds an agent decides how it is shown. Looking up a single
 * listing runs the whole merge first and asks for one template only when that finds nothing.
 * Without a backend the published part is empty and built-in values stand in, so callers need no
 * special case.
 */
import { answer } from '../../../service/requests.ts'
import type { Agents } from '../agents/index.ts'
import { EMPTY_CREATOR_STATS, MARKETPLACE_CONFIG, OFFICIAL_LISTINGS } from '../catalogue/index.ts'
import type { AiDataFoundation } from '../foundation/index.ts'
import type { AgentDraft, AgentListing, CreatorStats, MarketplaceConfig } from '../records/index.ts'
import {
  AGENT_TEMPLATE_COLUMNS,
  agentListingFromRow,
  agentTemplateFromRow,
  draftAsListing,
  rowOf,
  userListingFromTemplate,
} from '../rows/index.ts'

/**
 * `agent_template_id` has to stay in this list: `published` uses it to join a listing to its
 * template.
 */
const LISTING_COLUMNS =
  'id,agent_template_id,creator_id,title,category,price_type,price_amount,currency,rating,reviews_count,installs_count,supported_model_ids,required_connection_types,status'
/** Begins the number of an agent that is in nobody's market; the agent's own follows. */
export const WITHOUT_ROW = 'user-'

/**
 * Leaves out just one combination: status 'draft' with `readyToUse` false. A draft marked ready is
 * offered even before it is published.
 */
const isOffered = ({ readyToUse, status }: AgentDraft) => readyToUse || status !== 'draft'

/** What can be installed: the platform's agents, those that others have published, and one's own. */
export function createListings({ backend, asker, listAgentDrafts }: AiDataFoundation & Agents) {
  const ownListings = async () => (await listAgentDrafts()).filter(isOffered).map(draftAsListing)

  // Both queries run side by side and nothing is caught here, so if either fails, the whole list
  // fails with it.
  async function published(userId: string | null): Promise<AgentListing[]> {
    if (!backend) return []
    const [listings, rows] = await Promise.all([
      answer<unknown[]>(
        backend
          .from('ai_agent_listings')
          .select(LISTING_COLUMNS)
          .eq('status', 'published')
          .order('created_at', { ascending: false }),
      ),
      answer<unknown[]>(backend.from('ai_agent_templates').select(AGENT_TEMPLATE_COLUMNS)),
    ])
    // Rows that give no template become empty arrays and vanish in `flatMap`; the rest are keyed
    // by id, so each listing finds its template without another query.
    const templates = new Map(
      rows.flatMap((row) => agentTemplateFromRow(row) ?? []).map((template) => [template.id, template]),
    )
    return listings.flatMap((row) => {
      // `String` turns a missing column into the key 'undefined' instead of throwing, and the
      // lookup then simply finds nothing.
      const template = templates.get(String(rowOf(row)?.['agent_template_id']))
      // A listing is dropped when its template was not among the rows read, or when its own row
      // cannot be turned into a listing.
      return (template && agentListingFromRow(row, template, userId)) ?? []
    })
  }

  /** Each agent once: by its place in the market, else built in, else as one's own. */
  async function listListings(): Promise<AgentListing[]> {
    const [others, own] = await Promise.all([published(asker().id), ownListings()])
    const listings = [...others]
    for (const more of [OFFICIAL_LISTINGS, own]) {
      // Built anew on each pass, so one's own agents are compared with the built-in ones just
      // added. With A published, A and B built in, and B and C one's own, the result is published
      // A, built-in B, own C. Two published listings of one agent both stay, as nothing compares a
      // source with itself.
      const known = new Set(listings.map(({ agentTemplateId }) => agentTemplateId))
      listings.push(...more.filter(({ agentTemplateId }) => !known.has(agentTemplateId)))
    }
    return listings
  }

  return {
    listListings,

    async getListing(listingId: string): Promise<AgentListing | undefined> {
      const me = asker()
      // 'user-42' gives '42'; an id without the prefix gives undefined, which matches no agent.
      const ofAgent = listingId.startsWith(WITHOUT_ROW) ? listingId.slice(WITHOUT_ROW.length) : undefined
      // an agent that has come to the market since tells its price and author there
      const known =
        (await listListings()).find(
          ({ id, agentTemplateId }) => id === listingId || agentTemplateId === ofAgent,
        ) ?? OFFICIAL_LISTINGS.find(({ id }) => id === listingId)
      // A built-in listing loses its place in the merged list once its agent is published, which
      // is why its id was also looked up in `OFFICIAL_LISTINGS`. Beyond that, only a prefixed id
      // leads to a query.
      if (known || !backend || !ofAgent) return known
      const [row] = await answer<{ owner_id: string }[]>(
        backend.from('ai_agent_templates').select(AGENT_TEMPLATE_COLUMNS).eq('id', ofAgent),
      )
      const template = agentTemplateFromRow(row)
      // `owner_id` comes from the raw row, so it must be among the selected columns, or one's own
      // agent would be marked 'workspace'.
      return template && userListingFromTemplate(template, row.owner_id === me.id ? 'self' : 'workspace')
    },

    async getMarketplaceConfig(): Promise<MarketplaceConfig> {
      if (!backend) return MARKETPLACE_CONFIG
      // A failed query becomes an empty list, so it ends in the built-in configuration just as a
      // missing row does.
      const [row] = await answer<{ platform_fee_percent: unknown; creator_revenue_percent: unknown }[]>(
        backend
          .from('marketplace_config')
          .select('platform_fee_percent,creator_revenue_percent')
          .eq('id', 'default'),
      ).catch(() => [])
      const { platform_fee_percent: fee, creator_revenue_percent: share } = row ?? {}
      // The two percentages are taken together or not at all, so a stored fee is not paired with a
      // built-in share. A number sent as text, such as "20", counts as missing.
      if (typeof fee !== 'number' || typeof share !== 'number') return MARKETPLACE_CONFIG
      return { ...MARKETPLACE_CONFIG, platformFeePercent: fee, creatorRevenuePercent: share }
    },

    async getCreatorStats(): Promise<CreatorStats> {
      const me = asker()
      // Without a backend or a signed-in person there are no listings to add up, and installs come
      // to 0.
      const [drafts, listings] = await Promise.all([
        listAgentDrafts(),
        backend && me.id
          ? answer<{ installs_count: number }[]>(
              backend.from('ai_agent_listings').select('installs_count').eq('creator_id', me.id),
            )
          : [],
      ])
      // Counts by status alone: a draft that is ready to use still counts as a draft, and a status
      // other than the two asked for below is in neither number.
      const count = (wanted: AgentDraft['status']) => drafts.filter(({ status }) => status === wanted).length
      return {
        ...EMPTY_CREATOR_STATS,
        drafts: count('draft'),
        publishedAgents: count('published'),
        installs: listings.reduce((sum, listing) => sum + listing.installs_count, 0),
      }
    },
  }
}
