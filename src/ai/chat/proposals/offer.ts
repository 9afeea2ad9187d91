// What agents of one's own tasks propose, until it is decided. It comes with every word on the task, however the task
// went on and whichever window it began in.
import { createStore } from 'zustand/vanilla'
import type { AgentProposals } from '../../../../supabase/functions/_brain/rules/wire.ts'
import type { ProposalRoom } from './room.ts'

export type ProposalKind = 'terminalAction' | 'developerAction' | 'socialAction'
export type Offer<Kind extends ProposalKind> = {
  taskId: string
  proposedAt: string
  draft: NonNullable<AgentProposals[Kind]>
}

export function createOffer<Kind extends ProposalKind>(
  kind: Kind,
  { place: { userId, roomId }, board, data }: Pick<ProposalRoom, 'place' | 'board' | 'data'>,
) {
  const store = createStore<{ offer: Offer<Kind> | null }>(() => ({ offer: null }))
  let decidedUntil: string | undefined
  let keptUntil = ''

  function look() {
    if (decidedUntil === undefined) return
    let offer: Offer<Kind> | null = null
    for (const { runtime, proposedAt = '', [kind]: draft } of board.store.getState().snapshots) {
      if (draft && proposedAt > (offer?.proposedAt ?? decidedUntil)) {
        offer = { taskId: runtime.taskId, proposedAt, draft }
      }
    }
    if (offer?.taskId !== store.getState().offer?.taskId) store.setState({ offer })
  }

  /** Neither it nor what was proposed before is offered here any more. */
  function take({ proposedAt }: Offer<Kind>) {
    if (proposedAt <= (decidedUntil ?? '')) return
    decidedUntil = proposedAt
    look()
  }

  return {
    store,
    take,

    /** Nor does it come back after a restart. */
    async decide(offer: Offer<Kind>) {
      take(offer)
      if (offer.proposedAt <= keptUntil) return
      keptUntil = offer.proposedAt
      await data.decideProposals(userId, roomId, kind, keptUntil).catch(() => {})
    },

    /** While the room is on the screen. */
    show(): () => void {
      if (decidedUntil === undefined) {
        void data
          .proposalsDecidedUntil(userId, roomId, kind)
          .catch(() => '')
          .then((until) => {
            decidedUntil ??= until
            look()
          })
      }
      look()
      return board.store.subscribe(look)
    },
  }
}
