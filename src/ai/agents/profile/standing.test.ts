/*
 * Checks whom standingOf names as owner and which listing id it gives, with and without a draft.
 */
import { expect, test } from 'vitest'
import type { AgentDraft, AgentTemplate } from '../../data/index.ts'
import { standingOf } from './standing.ts'

// A row holds its name, the template's part, the draft, then the expected owner and listing id.
// Paused still has an id; only the unready draft has none.
test.each([
  ['the platform’s', { official: true }, undefined, 'talvek', 'ruvo-writer'],
  ['somebody else’s', { official: false }, undefined, 'community', 'user-writer'],
  ['one’s own', { official: false }, { status: 'published', readyToUse: true }, 'self', 'user-writer'],
  ['one’s own, paused', { official: false }, { status: 'paused', readyToUse: false }, 'self', 'user-writer'],
  ['a draft', { official: false }, { status: 'draft', readyToUse: false }, 'self', undefined],
])('an agent is %s', (_, template, draft, owner, listingId) => {
  // The cast lets rows leave out fields that standingOf doesn't read.
  const agent = { id: 'writer', ...template } as AgentTemplate
  expect(standingOf(agent, draft as AgentDraft | undefined)).toEqual({ owner, listingId })
})
