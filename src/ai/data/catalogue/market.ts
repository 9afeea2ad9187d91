/*
 * Holds the market's fixed terms and makes one free listing for each built-in agent. The listings
 * are built when the module is loaded, from the templates and the model catalogue.
 */
import type { AgentListing, CreatorStats, MarketplaceConfig } from '../records/index.ts'
import { OFFICIAL_AGENT_TEMPLATES } from './agents.ts'
import { strategyModelIds, VIDEO_GENERATOR_OPTIONS } from './models.ts'

/**
 * The two shares add up to 100, so changing one means changing the other.
 */
export const MARKETPLACE_CONFIG: MarketplaceConfig = {
  platformFeePercent: 20,
  creatorRevenuePercent: 80,
  billingProvider: 'revenuecat',
}

export const EMPTY_CREATOR_STATS: CreatorStats = {
  publishedAgents: 0,
  drafts: 0,
  installs: 0,
  activeUsers: 0,
  tasks: 0,
  rating: 0,
  grossRevenue: 0,
  creatorRevenue: 0,
  availableBalance: 0,
  currency: 'EUR',
  revenueSeries: [],
}

/** Whoever has both abilities makes films: rooms with such an agent have a model for them. */
export const makesVideos = (capabilities: readonly string[]): boolean =>
  capabilities.includes('video_concept') && capabilities.includes('media_generation')

/**
 * Template 'ruvo-core-12' gets the listing 'ruvo-ruvo-core-12'. Agents that make films list the
 * video models, all others the models their strategy allows; the counts start at zero.
 */
export const OFFICIAL_LISTINGS: readonly AgentListing[] = OFFICIAL_AGENT_TEMPLATES.map((template) => ({
  id: `ruvo-${template.id}`,
  agentTemplateId: template.id,
  creatorId: 'ruvo',
  title: template.name,
  subtitle: template.description,
  category: template.category,
  priceType: 'free',
  rating: 0,
  reviewsCount: 0,
  installsCount: 0,
  supportedModelIds: makesVideos(template.capabilities)
    ? VIDEO_GENERATOR_OPTIONS.map(({ modelId }) => modelId)
    : strategyModelIds(template.modelStrategy),
  requiredConnectionTypes: template.requiredConnectionTypes,
  status: 'published',
  official: true,
  featured: template.featured,
  authorName: template.authorName,
  avatar: template.avatar,
}))
