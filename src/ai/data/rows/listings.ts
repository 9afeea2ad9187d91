/*
 * Builds market listings, either from a database row and the template it belongs to, or from a
 * template alone. A row without text for its id, template id, title or category gives nothing; its
 * other fields fall back to the template or to a plain default. Supported models come from the
 * template's strategy unless the row has its own list.
 */
import { strategyModelIds } from '../catalogue/index.ts'
import type { AgentListing, AgentTemplate } from '../records/index.ts'
import { isText, oneOf, rowOf, textOf, textsOf } from './values.ts'

/**
 * 'free' needs no place here: it is what any other word falls back to.
 */
const PRICES = ['one_time', 'subscription', 'usage'] as const
const STATES = ['review', 'published', 'paused', 'rejected'] as const

/** A database sends amounts as texts, so that none of their digits is lost. */
const numberOf = (value: unknown) =>
  typeof value === 'number' || (isText(value) && value.trim()) ? Number(value) : NaN
/**
 * Turns the NaN of an unreadable count into 0: '4.5' gives 4.5, while null and 'abc' give 0.
 */
const countOf = (value: unknown) => numberOf(value) || 0

/**
 * `template` has to be the one that `agent_template_id` names, because its description, avatar and
 * flags go straight into the listing.
 */
export function agentListingFromRow(
  value: unknown,
  template: AgentTemplate,
  userId: string | null,
): AgentListing | undefined {
  const row = rowOf(value)
  if (!row) return undefined
  const { id, agent_template_id, title, category, creator_id } = row
  if (!isText(id) || !isText(agent_template_id) || !isText(title) || !isText(category)) return undefined
  // The text check matters when nobody is signed in: a null creator would otherwise equal a null
  // `userId` and count as one's own.
  const isOwn = isText(creator_id) && creator_id === userId
  // NaN means no price, and the listing then gets neither amount nor currency. '4.90' gives 4.9,
  // and '0' stays a real amount.
  const priceAmount = numberOf(row['price_amount'])
  return {
    id,
    agentTemplateId: agent_template_id,
    creatorId: isOwn ? 'self' : (textOf(creator_id) ?? 'community'),
    title,
    subtitle: template.description,
    category,
    priceType: oneOf(row['price_type'], PRICES) ?? 'free',
    ...(Number.isFinite(priceAmount) && { priceAmount, currency: textOf(row['currency']) ?? 'EUR' }),
    rating: countOf(row['rating']),
    reviewsCount: countOf(row['reviews_count']),
    installsCount: countOf(row['installs_count']),
    supportedModelIds: textsOf(row['supported_model_ids']) ?? strategyModelIds(template.modelStrategy),
    requiredConnectionTypes: textsOf(row['required_connection_types']) ?? template.requiredConnectionTypes,
    status: oneOf(row['status'], STATES) ?? 'draft',
    official: template.official,
    featured: template.featured,
    authorName: isOwn ? 'You' : template.authorName,
    avatar: template.avatar,
  }
}

/** For an agent that isn't in the market. */
export const userListingFromTemplate = (
  template: AgentTemplate,
  creatorId: 'self' | 'workspace',
): AgentListing => ({
  id: `user-${template.id}`,
  agentTemplateId: template.id,
  creatorId,
  title: template.name,
  subtitle: template.description,
  category: template.category,
  priceType: 'free',
  rating: 0,
  reviewsCount: 0,
  installsCount: 0,
  supportedModelIds: strategyModelIds(template.modelStrategy),
  requiredConnectionTypes: template.requiredConnectionTypes,
  status: 'draft',
  official: template.official,
  featured: template.featured,
  authorName: template.authorName,
  avatar: template.avatar,
})

/**
 * The first match wins, so the order of `listings` matters when an agent has several.
 */
export const listingForTemplate = (templateId: string, listings: readonly AgentListing[]) =>
  listings.find(({ agentTemplateId }) => agentTemplateId === templateId)
