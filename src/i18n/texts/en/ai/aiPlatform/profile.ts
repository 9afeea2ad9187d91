/*
 * Gives the English wording of the AI section in the profile, a heading followed by its entries.
 */
import type { AiTexts } from '../../../measure.ts'

/**
 * Each entry pairs a title with a Hint key; aiWorkspace is the heading and has none. Its capitals
 * are in the text itself.
 */
export const profile: AiTexts['aiPlatform']['profile'] = {
  aiWorkspace: 'AI AND AUTOMATION',
  projects: 'Projects',
  projectsHint: 'Rooms, agents and data for each business',
  agents: 'My AI agents',
  agentsHint: 'Create and configure without code',
  marketplace: 'AI agent marketplace',
  marketplaceHint: 'Ready specialists from Talvek and the community',
  creator: 'Creator Studio',
  creatorHint: 'Publishing, analytics and earnings',
  connections: 'Connections',
  connectionsHint: 'Project APIs, OAuth and tools',
  browser: 'Browser sessions',
  browserHint: 'Shared protected web sessions',
}
