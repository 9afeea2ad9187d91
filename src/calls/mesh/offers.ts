// Offers made here, and the answers they get.
import type { Matter } from '../../lib/work/matter.ts'
import { readDescription } from '../media/payloads.ts'
import type { CallMediaSession } from '../media/types.ts'
import type { AudioCall, SessionDescriptionPayload } from '../types.ts'
import type { Candidates } from './candidates.ts'
import { fingerprintOf, userNameOf } from './descriptions.ts'
import type { Lines } from './lines.ts'
import type { Media } from './opening.ts'
import type { Send } from './sending.ts'

type Offer = {
  /** Of the newest description sent. */
  userName?: string | undefined
  /** The signal that was applied last, and the connection that it came from. */
  answeredBy: number
  fingerprint?: string | undefined
}

/** One of two people offers, the other answers: both at once would never meet. */
export const isOfferer = (call: AudioCall, userId: string, peer: string) =>
  // By code units: in some languages people would sort themselves differently on different computers.
  call.isGroup ? userId < peer : userId === call.callerId

/** Two computers of one person that accepted at the same moment would else take turns for ever. */
const RENEWAL_MS = 5000

export type Offers = ReturnType<typeof createOffers>

export function createOffers({
  current,
  media,
  lines,
  candidates,
  send,
}: {
  current: () => AudioCall | null
  media: Media
  lines: Lines
  candidates: Candidates
  send: Send
}) {
  const offers = new Map<string, Offer>()
  const renewedAt = new Map<string, number>()

  async function make(
    peer: string,
    offer: Offer,
    matter: Matter,
    describe: (session: CallMediaSession) => Promise<SessionDescriptionPayload>,
  ) {
    const call = current()
    if (!call) return
    const session = await matter.still(media.open(call))
    const description = await matter.still(describe(session))
    offer.userName = userNameOf(description.sdp)
    await send(peer, { kind: 'offer', payload: description })
  }

  /** The first offer on a connection of its own. A failed one leaves nothing behind, so that the next list tries again. */
  async function begin(peer: string, offer: Offer, matter: Matter) {
    try {
      await make(peer, offer, matter, (session) => session.createOffer(peer))
    } catch (error) {
      if (offers.get(peer) === offer) {
        offers.delete(peer)
        media.session()?.removePeer(peer)
      }
      throw error
    }
  }

  return {
    has: (peer: string) => offers.has(peer),

    async offer(peer: string) {
      if (offers.has(peer)) return
      const offer: Offer = { answeredBy: 0 }
      offers.set(peer, offer)
      await lines.stand(peer, (matter) => begin(peer, offer, matter))
    },

    /** Looks for a new way to somebody who was lost. Done once the service has the offer. */
    restart: (peer: string) =>
      lines.stand(peer, async (matter) => {
        const offer = offers.get(peer)
        if (offer) await make(peer, offer, matter, (session) => session.restartIce(peer))
      }),

    receive: (peer: string, id: number, payload: SessionDescriptionPayload) =>
      lines.stand(peer, async (matter) => {
        const offer = offers.get(peer)
        const session = media.session()
        if (!offer?.userName || !session || id <= offer.answeredBy) return
        if ((payload.answers ?? offer.userName) !== offer.userName) return
        const answer = readDescription(payload)
        const fingerprint = fingerprintOf(answer.sdp)
        if (offer.answeredBy && fingerprint !== offer.fingerprint) {
          offer.answeredBy = id
          if (performance.now() - (renewedAt.get(peer) ?? -Infinity) < RENEWAL_MS) return
          renewedAt.set(peer, performance.now())
          // The other page was loaded anew: the old connection would take seconds to find that out.
          session.removePeer(peer)
          candidates.disconnected(peer)
          const fresh: Offer = { answeredBy: 0 }
          offers.set(peer, fresh)
          return begin(peer, fresh, matter)
        }
        await matter.still(session.acceptAnswer(peer, answer))
        offer.answeredBy = id
        offer.fingerprint = fingerprint
        candidates.described(peer, answer.sdp)
      }),

    forget: (peer: string) => void offers.delete(peer),
    forgetAll: () => offers.clear(),
  }
}
