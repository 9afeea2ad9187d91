import type { Autonomy } from '../../../../supabase/functions/_brain/rules/forms.ts'
import type { PriceType, PublicationStatus } from './agents.ts'

export type AgentListing = {
  /** A row's id, `ruvo-<template>` for one that is built in, or `user-<template>` for one without a row. */
  id: string
  agentTemplateId: string
  /** A person's id, or one of "self", "ruvo", "community" and "workspace". */
  creatorId: string
  title: string
  subtitle: string
  category: string
  priceType: PriceType
  /** Never without `currency`. */
  priceAmount?: number
  currency?: string
  rating: number
  reviewsCount: number
  installsCount: number
  supportedModelIds: string[]
  requiredConnectionTypes: string[]
  status: PublicationStatus
  official: boolean
  featured?: boolean
  authorName: string
  avatar: string
}

export type InstallationTarget = {
  targetType: 'room' | 'project'
  targetId: string
  autonomy: Autonomy
  videoGeneratorId?: string
}
/** Entries of older versions are kept under the listing's id and don't repeat it. */
export type ListingInstallation = InstallationTarget & { listingId?: string }

export type MarketplaceConfig = {
  platformFeePercent: number
  creatorRevenuePercent: number
  billingProvider: string
}

export type CreatorStats = {
  publishedAgents: number
  drafts: number
  installs: number
  activeUsers: number
  tasks: number
  rating: number
  grossRevenue: number
  creatorRevenue: number
  availableBalance: number
  currency: string
  revenueSeries: number[]
}
