/*
 * Sorts agents into kinds by template id, with "default" for the rest.
 */
import type { AgentListing } from '../../data/index.ts'

/**
 * Looked up with Object.hasOwn, so an id such as "toString" doesn't find an inherited property.
 */
const kinds = {
  'video-agent': 'video',
  'ruvo-core-024': 'video',
  'creative-agent': 'creative',
  'ruvo-core-020': 'creative',
  'analytics-agent': 'analytics',
  'ruvo-core-051': 'analytics',
} as const

/** Which words tell what an agent does. */
export const featuresOf = ({ agentTemplateId: id }: AgentListing) =>
  Object.hasOwn(kinds, id) ? kinds[id as keyof typeof kinds] : 'default'
