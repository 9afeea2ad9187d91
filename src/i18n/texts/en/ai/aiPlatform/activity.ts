/*
 * Gives the English wording of the action log, its filters and its events.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * Filters name groups of actions, events single entries. In events, approval is the request and
 * approved the user's answer, so the two must not be swapped.
 */
export const activity: AiTexts['aiPlatform']['activity'] = {
  title: 'Activity',
  subtitle: 'Verified action log',
  today: 'Today',
  empty: 'No actions yet',
  emptyHint: 'Only real reads, changes and confirmations will appear here.',
  checked: 'Result verified',
  filters: {
    all: 'All',
    read: 'Data reads',
    changes: 'Changes',
    browser: 'Browser',
    approvals: 'Approvals',
    errors: 'Errors',
  },
  events: {
    revenuecat: 'RevenueCat data received',
    meta: 'Meta Ads data received',
    proposal: 'Change proposal prepared',
    approval: 'Approval requested',
    approved: 'Approved by user',
    verified: 'Action completed and verified',
  },
}
