// Connections made of plain data: two of them meet when each holds the other's present description and a way to it.
import { fingerprintOf, userNameOf } from '../mesh/descriptions.ts'

/**
 * Time passes in ticks: a silence of 5000 ms is reached after 50 of them, one of 15000 ms after
 * 150.
 */
const TICK_MS = 100
const SILENT_MS = 5000
const FAILED_MS = 15_000

type Description = { userName: string; fingerprint: string }

export type Wires = ReturnType<typeof createWires>

export function createWires(canReach: (one: string, other: string) => boolean) {
  // One counter serves fingerprints and user names, so no number is given twice: a first
  // connection gets `sha-256 1`, and its first offer `u2`.
  let made = 0
  // Keyed by fingerprint. A closed connection is taken out, so its partner looks it up in vain and
  // falls silent.
  const open = new Map<string, Connection>()

  class Connection {
    readonly fingerprint = `sha-256 ${(made += 1)}`
    readonly person: string
    signalingState: RTCSignalingState = 'stable'
    connectionState: RTCPeerConnectionState = 'new'
    own: Description | undefined
    theirs: Description | undefined
    /**
     * Whether a candidate for the other's present user name has arrived.
     */
    hasWay = false
    silentMs = 0
    restarting = true
    onicecandidate?: (event: { candidate: object }) => void
    onconnectionstatechange?: () => void
    /** Encryption is agreed on once: another partner needs another connection. */
    partner: string | undefined

    constructor(person: string) {
      this.person = person
      open.set(this.fingerprint, this)
    }

    addTrack() {}
    /**
     * Only marks the wish; the next description made takes a new user name.
     */
    restartIce() {
      this.restarting = true
    }
    async createOffer() {
      return this.describe('offer')
    }
    async createAnswer() {
      return this.describe('answer')
    }
    private describe(type: 'offer' | 'answer') {
      // The flag is cleared in `setLocalDescription`, not here: until then each further
      // description gets another new name. Without a restart the present name is kept.
      const userName = this.restarting || !this.own ? `u${(made += 1)}` : this.own.userName
      return { type, sdp: `a=ice-ufrag:${userName}\na=fingerprint:${this.fingerprint}\n` }
    }
    async setLocalDescription({ type, sdp }: { type: string; sdp: string }) {
      const userName = userNameOf(sdp)!
      const isNew = userName !== this.own?.userName
      this.own = { userName, fingerprint: this.fingerprint }
      this.restarting = false
      this.signalingState = type === 'offer' ? 'have-local-offer' : 'stable'
      // A repeated user name brings no new candidate; the other side has been sent one for it
      // already.
      if (!isNew) return
      // The candidate follows later than the description, and the handler is looked up only when
      // the timer fires.
      setTimeout(() => {
        const candidate = { candidate: 'a way', sdpMid: '0', sdpMLineIndex: 0, usernameFragment: userName }
        this.onicecandidate?.({ candidate })
      }, 20)
    }
    async setRemoteDescription({ type, sdp }: { type: string; sdp: string }) {
      // Both checks stand before any change, so a refused description leaves the connection as it
      // was.
      if (type === 'answer' && this.signalingState !== 'have-local-offer') throw new Error('wrong state')
      if (!userNameOf(sdp)) throw new Error('Failed to parse SessionDescription')
      const theirs = { userName: userNameOf(sdp)!, fingerprint: fingerprintOf(sdp)! }
      // A new user name means that the other side has restarted: the way known so far no longer
      // counts. After an offer, the answer needs a new name too; with an answer, the own name was
      // already set by the offer.
      if (theirs.userName !== this.theirs?.userName) {
        this.hasWay = false
        if (type === 'offer') this.restarting = true
      }
      this.theirs = theirs
      this.signalingState = type === 'offer' ? 'have-remote-offer' : 'stable'
    }
    async addIceCandidate({ usernameFragment }: { usernameFragment?: string }) {
      // A candidate belongs to one user name. One that comes before its description, or after the
      // next restart, is refused.
      if (usernameFragment !== this.theirs?.userName) throw new Error('Unknown ufrag')
      this.hasWay = true
    }
    close() {
      // No handler is called and the other side isn't told; it notices by the silence in `tick`.
      open.delete(this.fingerprint)
      this.signalingState = 'closed'
      this.connectionState = 'closed'
    }

    tick() {
      const other = this.theirs && open.get(this.theirs.fingerprint)
      // Paired means that each holds the other's fingerprint, neither change of partner nor
      // `canReach` forbids it, and the other is still open.
      const isPaired =
        !!other &&
        other.theirs?.fingerprint === this.fingerprint &&
        (this.partner ?? other.fingerprint) === other.fingerprint &&
        canReach(this.person, other.person)
      // Agreement also needs a way on both sides and the present user names. During a restart
      // these differ for a while, although the two stay paired.
      const isAgreed =
        isPaired &&
        this.hasWay &&
        other.hasWay &&
        other.theirs?.userName === this.own?.userName &&
        this.theirs?.userName === other.own?.userName
      if (isAgreed) {
        this.partner = other.fingerprint
        this.silentMs = 0
        this.turn('connected')
      } else if (isPaired && this.connectionState === 'connected') {
        this.silentMs = 0 // the old way serves until the new one is found
      } else if (this.theirs) {
        // Counting begins with the first remote description. If a connected partner closes,
        // `disconnected` comes after 50 silent ticks and `failed` after 150; one that never had a
        // partner skips `disconnected`.
        this.silentMs += TICK_MS
        if (this.silentMs >= FAILED_MS) this.turn('failed')
        else if (this.silentMs >= SILENT_MS && this.partner) this.turn('disconnected')
      }
    }
    private turn(state: RTCPeerConnectionState) {
      // The handler hears changes only, not the same state again at every tick.
      if (state === this.connectionState || (state === 'disconnected' && this.connectionState === 'failed'))
        return
      this.connectionState = state
      this.onconnectionstatechange?.()
    }
  }

  const timer = setInterval(() => {
    // Handlers called by a tick may close connections; a Map allows entries to be deleted during
    // the loop.
    for (const connection of open.values()) connection.tick()
  }, TICK_MS)

  return {
    // The cast is needed because the class has just a part of the browser's interface. Anything
    // else a caller uses would be undefined.
    connect: (person: string) => new Connection(person) as unknown as RTCPeerConnection,
    /** A page that is gone says goodbye to nobody. */
    tear(person: string) {
      for (const connection of open.values()) if (connection.person === person) connection.close()
    },
    // Looks from the side of `one` alone. The other's entry must still be open, so after a tear
    // this is false at once, before the state has changed.
    areConnected: (one: string, other: string) =>
      [...open.values()].some(
        (connection) =>
          connection.person === one &&
          connection.connectionState === 'connected' &&
          open.get(connection.theirs!.fingerprint)?.person === other,
      ),
    count: () => open.size,
    // Without this the interval goes on ticking after its user is done.
    end: () => clearInterval(timer),
  }
}
