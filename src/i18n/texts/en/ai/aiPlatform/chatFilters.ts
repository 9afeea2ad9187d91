/*
 * Gives the English labels of the chat list's filters, from people to marketplace.
 */
import type { AiTexts } from '../../../measure.ts'

export const chatFilters: AiTexts['aiPlatform']['chatFilters'] = {
  all: 'All',
  people: 'People',
  groups: 'Groups',
  projects: 'Projects',
  ai: 'AI rooms',
  agents: 'AI agents',
  marketplace: 'Marketplace',
}
