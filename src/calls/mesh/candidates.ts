// Ways to reach another computer. They overtake the descriptions they belong to, and after a reload old ones still lie
// there: each goes in when its own description is applied, and none is thrown away while the call lasts.
import type { IceCandidatePayload } from '../types.ts'
import { userNameOf } from './descriptions.ts'

/**
 * Honest computers know a few dozen ways. Over a thousand the browser thinks for half a minute, and all connections of
 * the call wait.
 */
const MOST_AT_ONCE = 100
/** The service keeps no more of one person. */
const MOST_KEPT = 500

export type Candidates = ReturnType<typeof createCandidates>

export function createCandidates(add: (peer: string, candidate: IceCandidatePayload) => void) {
  const known = new Map<string, Map<number, IceCandidatePayload>>()
  /** By peer: the user name of the description that its connection has now, and how many ways went in with it. */
  const applied = new Map<string, { userName: string | undefined; ways: number }>()

  function addIfFits(peer: string, candidate: IceCandidatePayload) {
    const description = applied.get(peer)
    const { usernameFragment } = candidate
    if (!description || (usernameFragment && usernameFragment !== description.userName)) return
    description.ways += 1
    if (description.ways <= MOST_AT_ONCE) add(peer, candidate)
  }

  return {
    /** Signals come more than once; their ids tell. */
    receive(peer: string, id: number, candidate: IceCandidatePayload) {
      const ofPeer = known.get(peer) ?? new Map<number, IceCandidatePayload>()
      known.set(peer, ofPeer)
      if (ofPeer.has(id)) return
      ofPeer.set(id, candidate)
      if (ofPeer.size > MOST_KEPT) ofPeer.delete(ofPeer.keys().next().value!)
      addIfFits(peer, candidate)
    },
    described(peer: string, sdp: string) {
      applied.set(peer, { userName: userNameOf(sdp), ways: 0 })
      for (const candidate of known.get(peer)?.values() ?? []) addIfFits(peer, candidate)
    },
    /** The next connection with the same member starts without a description. */
    disconnected: (peer: string) => void applied.delete(peer),
    disconnectedAll: () => applied.clear(),
    forgetAll() {
      applied.clear()
      known.clear()
    },
  }
}
