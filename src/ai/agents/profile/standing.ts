import type { AgentDraft, AgentTemplate } from '../../data/index.ts'

export type Standing = ReturnType<typeof standingOf>

/** Whose an agent is, and whether it can be taken into rooms. A draft can't: only its author's computer knows it. */
export function standingOf({ id, official }: AgentTemplate, draft: AgentDraft | undefined) {
  const isOffered = !draft || draft.readyToUse || draft.status !== 'draft'
  return {
    owner: official ? 'talvek' : draft ? 'self' : 'community',
    listingId: isOffered ? `${official ? 'ruvo' : 'user'}-${id}` : undefined,
  } as const
}
