import { visitOutside } from '../../projects/browser/visitOutside.ts'
import { createRepositoryChange } from './change.ts'
import { createServerCommand } from './command.ts'
import { createBrowserForm } from './form.ts'
import { createSocialPublication } from './publication.ts'
import type { ProposalRoom } from './room.ts'

export { createDatabaseLook } from './look.ts'
export { ProposalCards } from './ProposalCards.tsx'

export type Proposals = ReturnType<typeof createProposals>

/** What the agents of an open room propose to do elsewhere, and people carry out. */
export function createProposals(room: ProposalRoom) {
  const command = createServerCommand(room)
  const change = createRepositoryChange(room)
  const form = createBrowserForm(room, visitOutside)
  const publication = createSocialPublication(room)
  const parts = [form, command, change, publication]

  return {
    form,
    command,
    change,
    publication,

    /** What waits for a person, as agents are told with the next request. */
    pendingAction() {
      if (form.store.getState().action) return 'browser_confirmation'
      if (command.store.getState().review) return 'server_confirmation'
      if (change.store.getState().review) return 'developer_confirmation'
      return publication.store.getState().review ? 'social_confirmation' : 'none'
    },

    /** While the room is on the screen. */
    show(): () => void {
      const ends = parts.map((part) => part.show())
      return () => ends.forEach((end) => end())
    },
  }
}
