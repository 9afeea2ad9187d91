import type { TextStore } from '../../../service/surroundings.ts'
import { decidedProposals } from './keys.ts'

/** Proposals of agents that somebody carried out or turned down on this computer: they don't come back. */
export const createDecidedProposals = ({ keyValue }: { keyValue: TextStore }) => ({
  async proposalsDecidedUntil(userId: string, conversationId: string, kind: string): Promise<string> {
    return (await keyValue.get(decidedProposals(userId, conversationId, kind))) ?? ''
  },

  decideProposals: (userId: string, conversationId: string, kind: string, until: string): Promise<void> =>
    keyValue.set(decidedProposals(userId, conversationId, kind), until),
})
