/*
 * Carries one's own agent through its shapes: a service row becomes a draft, a draft becomes a
 * template, and a template becomes a market listing. A row is first read by
 * `agentTemplateFromRow`, so a row that gives no template gives no draft either. A listing is made
 * through `draftAsTemplate` and `userListingFromTemplate`, after which the draft's own price and
 * status replace the defaults set there.
 */
import { CONNECTION_CATALOG, OFFICIAL_LISTINGS } from '../catalogue/index.ts'
import type { AgentDraft, AgentListing, AgentTemplate, LocalAiWorkspace } from '../records/index.ts'
import { userListingFromTemplate } from './listings.ts'
import { agentTemplateFromRow } from './templates.ts'
import { oneOf, rowOf, textOf } from './values.ts'

/**
 * Another word, or none, makes the draft's status 'draft'.
 */
const STATES = ['review', 'published', 'paused', 'rejected'] as const

/** One's own agent as the service has it, with what only this computer knows of it. */
export function agentDraftFromRow(row: unknown, local?: AgentDraft): AgentDraft | undefined {
  const template = agentTemplateFromRow(row)
  if (!template) return undefined
  const { status, updated_at } = rowOf(row) ?? {}
  // These fields follow the service, while instructions, capabilities and tool types follow
  // `local` where it has them. `draftAsTemplate` joins instructions, style and limitations into
  // one text, so a row stored in that form and read without `local` gives them back joined, with
  // the two other fields empty.
  const { id, name, avatar, category, description, role, modelStrategy, permissions } = template
  return {
    id,
    name,
    avatar,
    category,
    language: local?.language ?? 'ru',
    description,
    role,
    instructions: local?.instructions ?? template.instructions,
    responseStyle: local?.responseStyle ?? '',
    limitations: local?.limitations ?? '',
    modelStrategy,
    capabilities: local?.capabilities ?? template.capabilities,
    toolTypes: local?.toolTypes ?? template.requiredConnectionTypes,
    permissions,
    priceType: local?.priceType ?? 'free',
    ...(local?.priceAmount !== undefined && { priceAmount: local.priceAmount }),
    testPassed: true,
    readyToUse: true,
    status: oneOf(status, STATES) ?? 'draft',
    updatedAt: textOf(updated_at) ?? new Date().toISOString(),
  }
}

/** The agent that a draft would become. */
export function draftAsTemplate(draft: AgentDraft): AgentTemplate {
  const { id, name, description, avatar, category, role, responseStyle, modelStrategy, permissions } = draft
  // Joined below with a blank line between them, empty ones left out: 'A', '' and 'C' become two
  // paragraphs, not three.
  const { instructions, limitations } = draft
  return {
    id,
    name,
    description,
    avatar,
    ownerType: 'user',
    authorName: 'You',
    official: false,
    featured: false,
    templateKind: 'user',
    category,
    role,
    purpose: role,
    responseStyle,
    instructions: [instructions, responseStyle, limitations].filter(Boolean).join('\n\n'),
    restrictions: limitations ? [limitations] : [],
    capabilities: draft.capabilities ?? [],
    modelStrategy,
    requiredConnectionTypes: (draft.toolTypes ?? []).filter((type) =>
      CONNECTION_CATALOG.some((known) => known.type === type),
    ),
    permissions,
  }
}

export function draftAsListing(draft: AgentDraft): AgentListing {
  // Taking `featured` out leaves the listing without that key, rather than with `false`.
  const { featured: _, ...listing } = userListingFromTemplate(draftAsTemplate(draft), 'self')
  // An amount of 0 still counts as a price, since just `undefined` is left out. A draft names no
  // currency, so 'EUR' goes with the amount.
  const { priceType, priceAmount, status } = draft
  return {
    ...listing,
    priceType,
    ...(priceAmount !== undefined && { priceAmount, currency: 'EUR' }),
    status,
  }
}

/** What the market holds without a service: the platform's agents, and one's own that are past their first draft. */
export const localListings = ({ drafts }: LocalAiWorkspace): AgentListing[] => [
  ...OFFICIAL_LISTINGS,
  ...Object.values(drafts)
    .filter(({ readyToUse, status }) => readyToUse || status !== 'draft')
    .map(draftAsListing),
]
