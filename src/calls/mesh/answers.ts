// Offers of others, answered once this computer takes part in the call.
import type { Matter } from '../../lib/work/matter.ts'
import { readDescription } from '../media/payloads.ts'
import type { SessionDescriptionPayload } from '../types.ts'
import type { Candidates } from './candidates.ts'
import { fingerprintOf, userNameOf } from './descriptions.ts'
import type { Lines } from './lines.ts'
import type { Media } from './opening.ts'
import type { Send } from './sending.ts'
import type { CallOfMesh } from './types.ts'

type Offer = { id: number; payload: SessionDescriptionPayload }

export type Answers = ReturnType<typeof createAnswers>

export function createAnswers({
  call,
  media,
  lines,
  candidates,
  send,
  hasJoined,
  failed,
}: {
  call: CallOfMesh
  media: Media
  lines: Lines
  candidates: Candidates
  send: Send
  /** Only whoever the service counts in is answered, and so heard: nobody listens in unseen. */
  hasJoined: (peer: string) => boolean
  /** An offer that this computer can't answer. */
  failed: (peer: string, error: unknown) => Promise<void>
}) {
  /** The newest of each member. */
  const pending = new Map<string, Offer>()
  /** The newest offer of each member that is done with. Older ones are read again with every list of signals. */
  const settled = new Map<string, number>()
  const connectedTo = new Map<string, string | undefined>()

  async function answer(peer: string, matter: Matter) {
    const offer = pending.get(peer)
    const current = call.current()
    if (!offer || !current) return
    try {
      const session = await matter.still(media.open(current))
      const description = readDescription(offer.payload)
      const fingerprint = fingerprintOf(description.sdp)
      if (connectedTo.has(peer) && connectedTo.get(peer) !== fingerprint) {
        session.removePeer(peer)
        candidates.disconnected(peer)
      }
      connectedTo.set(peer, fingerprint)
      const made = await matter.still(session.acceptOffer(peer, description))
      candidates.described(peer, description.sdp)
      const answers = userNameOf(description.sdp)
      const payload = { ...made, ...(answers && { answers }) }
      const isSent = await send(peer, { kind: 'answer', payload }).then(
        () => true,
        () => false,
      )
      // An answer that didn't get through is given again when the offer is next read.
      if (isSent) settled.set(peer, offer.id)
    } catch (error) {
      if (matter.current) await failed(peer, error)
    } finally {
      if (pending.get(peer) === offer) pending.delete(peer)
    }
  }

  return {
    has: (peer: string) => pending.has(peer) || connectedTo.has(peer),

    receive(peer: string, offer: Offer) {
      if (offer.id > Math.max(pending.get(peer)?.id ?? 0, settled.get(peer) ?? 0)) pending.set(peer, offer)
    },

    async answerPending() {
      if (!call.joinedHere() || !call.userId() || call.ending()) return
      const peers = [...pending.keys()].filter(hasJoined)
      // Overtaken by the end of the call: nothing is left to answer.
      await Promise.all(
        peers.map((peer) => lines.stand(peer, (matter) => answer(peer, matter)).catch(() => {})),
      )
    },

    disconnected: (peer: string) => void connectedTo.delete(peer),
    /** Whoever left doesn't come back through an old offer. */
    forget(peer: string) {
      settled.set(peer, Math.max(pending.get(peer)?.id ?? 0, settled.get(peer) ?? 0))
      pending.delete(peer)
      connectedTo.delete(peer)
    },
    /** New media answer everything anew. */
    forgetAll() {
      pending.clear()
      settled.clear()
      connectedTo.clear()
    },
  }
}
