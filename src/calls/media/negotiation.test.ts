/*
 * Checks the queue of offers and answers against a fake connection that writes down what is
 * applied and moves its signalingState along. The order of these notes shows whether steps ran one
 * by one, and their number shows whether a repeated or late description was left alone.
 */
import { expect, test } from 'vitest'

import { createPeerNegotiation, type Negotiated } from './negotiation.ts'

/** A connection that notes what is done to it; descriptions with "bad" in them are refused. */
function setUp() {
  const done: string[] = []
  let made = 0
  const connection = {
    signalingState: 'stable' as RTCSignalingState,
    // Offers and answers share one counter, so the number tells which was made first.
    createOffer: async () => ({ type: 'offer' as const, sdp: `offer ${++made}` }),
    createAnswer: async () => ({ type: 'answer' as const, sdp: `answer ${++made}` }),
    async setLocalDescription({ type, sdp }) {
      // A pause before the note: steps that weren't queued could slip in between here and change
      // the order.
      await Promise.resolve()
      done.push(`own ${sdp}`)
      connection.signalingState = type === 'offer' ? 'have-local-offer' : 'stable'
    },
    async setRemoteDescription({ type, sdp }) {
      await Promise.resolve()
      if (sdp?.includes('bad')) throw new Error('refused')
      done.push(`their ${sdp}`)
      connection.signalingState = type === 'offer' ? 'have-remote-offer' : 'stable'
    },
  } satisfies Negotiated
  return { done, connection, negotiation: createPeerNegotiation(connection) }
}
const offer = (sdp: string) => ({ type: 'offer', sdp }) as const
const answer = (sdp: string) => ({ type: 'answer', sdp }) as const

test('descriptions asked for at once are applied one after another, and a refused one stops nobody', async () => {
  const { done, negotiation } = setUp()
  // Asked for first, so the other three stand in line behind a step that fails.
  const refused = negotiation.acceptOffer(offer('bad'))
  const steps = [
    negotiation.acceptOffer(offer('a')),
    negotiation.createOffer(),
    negotiation.acceptAnswer(answer('b')),
  ]
  await expect(refused).rejects.toThrow('refused')
  await Promise.all(steps)
  // Offer a gets answer 1, then offer 2 is made. That leaves 'have-local-offer', so answer b still
  // has something to answer and is applied.
  expect(done).toEqual(['their a', 'own answer 1', 'own offer 2', 'their b'])
})

test('an offer that comes again gets the same answer; a late answer changes nothing', async () => {
  const { done, negotiation } = setUp()
  const first = await negotiation.acceptOffer(offer('a'))
  // A copy, because done itself goes on growing.
  const before = [...done]
  expect(await negotiation.acceptOffer(offer('a'))).toEqual(first)
  // After the answer the state is 'stable', so this one is ignored and adds no note.
  await negotiation.acceptAnswer(answer('late'))
  expect(done).toEqual(before)
  // Another sdp isn't the remembered one, so it gets an answer of its own: number 2 after number
  // 1.
  expect(await negotiation.acceptOffer(offer('b'))).not.toEqual(first)
})

test('once the connection is closed, what waited for its turn is dropped', async () => {
  const { connection, negotiation } = setUp()
  const waiting = negotiation.createOffer()
  // A step starts in a later microtask even when nothing is ahead of it, so this change comes in
  // time for its check.
  connection.signalingState = 'closed'
  await expect(waiting).rejects.toThrow('CALL_CANCELLED')
})
