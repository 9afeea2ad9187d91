/*
 * Makes a new agent draft and holds the rules by which it is changed. The functions here return
 * values and touch no store; the maker keeps the draft and calls them. Changes pass through
 * edited, which withdraws an earlier check. Strategies for one's own endpoints are built by
 * endpoint, whether a mode is chosen or the list of connections has changed.
 */
import type { AgentDraft, ModelStrategy, PriceType, ProviderConnection } from '../../data/index.ts'

export const AGENT_CAPABILITY_OPTIONS = [
  'research',
  'web_research',
  'analytics',
  'content_creation',
  'content_strategy',
  'campaign_planning',
  'customer_support',
  'email_triage',
  'sales_analytics',
  'lead_research',
  'project_management',
  'database_work',
  'backend_development',
  'frontend_development',
  'code_review',
  'financial_analysis',
  'compliance_review',
  'workflow_design',
] as const

export const WIZARD_MODEL_MODES = ['auto', 'fixed', 'dynamic', 'custom'] as const
export const AGENT_PRICE_TYPES: readonly PriceType[] = ['free', 'one_time', 'subscription', 'usage']

/**
 * A function and not a constant, so that drafts share neither id nor nested objects. Name,
 * description, role and instructions start empty, which keeps the first two steps undone until
 * they are filled in.
 */
export const newAgentDraft = (): AgentDraft => ({
  id: crypto.randomUUID(),
  name: '',
  avatar: '✨',
  category: 'marketing',
  language: 'ru',
  description: '',
  role: '',
  instructions: '',
  responseStyle: '',
  limitations: '',
  modelStrategy: { mode: 'auto' },
  capabilities: ['research'],
  toolTypes: [],
  permissions: { read: 'auto', draft: 'auto', write: 'approval', external_action: 'approval' },
  priceType: 'free',
  testPassed: false,
  readyToUse: false,
  status: 'draft',
  updatedAt: new Date().toISOString(),
})

/** What was checked is the draft as it stood: any other change makes the check void. */
export const edited = (draft: AgentDraft, change: Partial<AgentDraft>): AgentDraft => ({
  ...draft,
  ...change,
  testPassed: change.testPassed ?? false,
  updatedAt: new Date().toISOString(),
})

/** "12,5" and "1 200" are amounts; nothing, nonsense, zero and less are none. */
export function amountFrom(text: string): number | undefined {
  // Spaces go, and the first comma becomes a decimal point: "1 200" is 1200, "1,200" is 1.2. With
  // a second comma the text is no number.
  const amount = Number(text.replace(/\s/g, '').replace(',', '.'))
  // NaN fails the first comparison; "1e999" becomes Infinity, passes it and is stopped by
  // isFinite.
  return amount > 0 && Number.isFinite(amount) ? amount : undefined
}

export function strategyFor(
  mode: (typeof WIZARD_MODEL_MODES)[number],
  connections: readonly ProviderConnection[] | null,
): ModelStrategy {
  // Auto and dynamic carry nothing but the mode. For custom the first connection is taken; while
  // the list is null or empty both ids are '', and isStepDone holds the model step back.
  if (mode === 'fixed') return { mode, modelId: 'gpt-5.6-sol' }
  return mode === 'custom' ? endpoint(connections?.[0]) : { mode }
}

export const endpoint = (connection?: ProviderConnection): ModelStrategy => ({
  mode: 'custom',
  providerConnectionId: connection?.id ?? '',
  modelId: connection?.modelId ?? '',
})

/** The strategy as the endpoints allow it that there are now; the same one when it needs no change. */
export function followConnections(
  strategy: ModelStrategy,
  connections: readonly ProviderConnection[],
): ModelStrategy {
  // Callers compare by identity, so an unchanged strategy must come back as the same object: a
  // fresh copy would count as an edit and void the check.
  if (strategy.mode !== 'custom') return strategy
  const chosen = connections.find(({ id }) => id === strategy.providerConnectionId)
  if (chosen) return chosen.modelId === strategy.modelId ? strategy : endpoint(chosen)
  // A connection that is gone is replaced by the first one left, or cleared when none is. With no
  // connections and an id that is already '', there is nothing to clear, and the same object is
  // returned.
  return connections.length || strategy.providerConnectionId ? endpoint(connections[0]) : strategy
}
