// Ways to reach another computer. They overtake the descriptions they belong to, and after a reload old ones still lie
// there: each goes in when its own description is applied, and none is thrown away while the call lasts.
import type { IceCandidatePayload } from '../types.ts'
import { userNameOf } from './descriptions.ts'

export type Candidates = ReturnType<typeof createCandidates>

export function createCandidates(add: (peer: string, candidate: IceCandidatePayload) => void) {
  const known = new Map<string, Map<number, IceCandidatePayload>>()
  /** By peer: the user name of the description that its connection has now. */
  const applied = new Map<string, string | undefined>()

  const fits = (peer: string, { usernameFragment }: IceCandidatePayload) =>
    applied.has(peer) && (!usernameFragment || usernameFragment === applied.get(peer))

  return {
    /** Signals come more than once; their ids tell. */
    receive(peer: string, id: number, candidate: IceCandidatePayload) {
      const ofPeer = known.get(peer) ?? new Map<number, IceCandidatePayload>()
      known.set(peer, ofPeer)
      if (ofPeer.has(id)) return
      ofPeer.set(id, candidate)
      if (fits(peer, candidate)) add(peer, candidate)
    },
    described(peer: string, sdp: string) {
      applied.set(peer, userNameOf(sdp))
      for (const candidate of known.get(peer)?.values() ?? []) if (fits(peer, candidate)) add(peer, candidate)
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
