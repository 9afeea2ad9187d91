// Offers and answers of one connection, one after another: two descriptions applied at once would break it.
import type { SessionDescriptionPayload } from '../types.ts'

export type Negotiated = {
  readonly signalingState: RTCSignalingState
  createOffer(): Promise<RTCSessionDescriptionInit>
  createAnswer(): Promise<RTCSessionDescriptionInit>
  setLocalDescription(description: RTCSessionDescriptionInit): Promise<void>
  setRemoteDescription(description: RTCSessionDescriptionInit): Promise<void>
}

export type PeerNegotiation = ReturnType<typeof createPeerNegotiation>

export function createPeerNegotiation(connection: Negotiated) {
  let last: Promise<unknown> = Promise.resolve()
  let answered: { offer: string; answer: SessionDescriptionPayload } | undefined

  function inTurn<T>(step: () => Promise<T>): Promise<T> {
    const turn = last.then(() => {
      if (connection.signalingState === 'closed') throw new Error('CALL_CANCELLED')
      return step()
    })
    last = turn.catch(() => {}) // whoever asked hears of it; the next step has its own chance
    return turn
  }

  async function setOwn(made: RTCSessionDescriptionInit): Promise<SessionDescriptionPayload> {
    await connection.setLocalDescription(made)
    return { type: made.type as SessionDescriptionPayload['type'], sdp: made.sdp ?? '' }
  }

  return {
    createOffer: () => inTurn(async () => setOwn(await connection.createOffer())),
    acceptOffer: (offer: SessionDescriptionPayload) =>
      inTurn(async () => {
        if (answered?.offer === offer.sdp) return answered.answer
        await connection.setRemoteDescription(offer)
        const answer = await setOwn(await connection.createAnswer())
        answered = { offer: offer.sdp, answer }
        return answer
      }),
    acceptAnswer: (answer: SessionDescriptionPayload) =>
      inTurn(async () => {
        // Late or doubled: there is no offer left that it could answer.
        if (connection.signalingState !== 'stable') await connection.setRemoteDescription(answer)
      }),
  }
}
