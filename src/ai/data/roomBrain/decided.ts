import { storageKeys } from '../../../page/storage/keys.ts'
import type { TextStore } from '../../../service/surroundings.ts'

/** Proposals of agents that somebody carried out or turned down on this computer: they don't come back. */
export const createDecidedProposals = ({ keyValue }: { keyValue: TextStore }) => ({
  async proposalsDecidedUntil(userId: string, conversationId: string, kind: string): Promise<string> {
    return (await keyValue.get(storageKeys.decidedProposals(userId, conversationId, kind))) ?? ''
  },

  decideProposals: (userId: string, conversationId: string, kind: string, until: string): Promise<void> =>
    keyValue.set(storageKeys.decidedProposals(userId, conversationId, kind), until),
})
