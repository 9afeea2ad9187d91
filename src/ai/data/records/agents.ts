/*
 * Shapes of an agent at its two stages, with no runtime code. `AgentDraft` is what its maker
 * edits, with price, test result and publication status; `AgentTemplate` is what rooms and the
 * market work with. `AgentDraftValidation` judges a draft. Both stages share `ModelStrategy` and
 * `AgentPermissions` with the service's own rules, so a change there reaches both.
 */
import type { AgentPermissions, ModelStrategy } from '../../../../supabase/functions/_brain/rules/forms.ts'

export type AgentTemplate = {
  id: string
  coreId?: string
  slug?: string
  name: string
  nameEn?: string
  description: string
  /** An emoji, or a picture's address. */
  avatar: string
  ownerType: 'ruvo' | 'community' | 'user'
  authorName: string
  official: boolean
  verified?: boolean
  featured: boolean
  templateKind?: 'core' | 'workflow' | 'legacy' | 'community' | 'user'
  category: string
  role: string
  purpose: string
  responseStyle?: string
  instructions: string
  restrictions: string[]
  capabilities: string[]
  modelProfile?: 'balanced' | 'reasoning' | 'multimodal'
  modelPolicy?: string
  starterPrompts?: string[]
  modelStrategy: ModelStrategy
  requiredConnectionTypes: string[]
  permissions: AgentPermissions
}

export type PublicationStatus = 'draft' | 'review' | 'published' | 'paused' | 'rejected'
export type PriceType = 'free' | 'one_time' | 'subscription' | 'usage'

/** An agent that somebody is making, or has made. Published, it keeps its id. */
export type AgentDraft = {
  id: string
  name: string
  avatar: string
  category: string
  language: string
  description: string
  role: string
  instructions: string
  responseStyle: string
  limitations: string
  modelStrategy: ModelStrategy
  capabilities: string[]
  toolTypes: string[]
  permissions: AgentPermissions
  priceType: PriceType
  /**
   * Optional whatever the `priceType`: the type doesn't tie an amount to a paid kind.
   */
  priceAmount?: number
  /** Of the draft as it stands: any change makes it false. */
  testPassed: boolean
  readyToUse: boolean
  status: PublicationStatus
  updatedAt: string
}

/**
 * `checks` must hold all six names, so a new one fails to compile wherever a result is built
 * without it.
 */
export type AgentDraftValidation = {
  valid: boolean
  checks: Record<'identity' | 'instructions' | 'model' | 'provider' | 'tools' | 'permissions', boolean>
}
