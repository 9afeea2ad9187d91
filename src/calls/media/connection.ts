// The connection with one other member: what goes there, what comes from there, and where it is heard.
import type { IceCandidatePayload } from '../types.ts'
import { createPeerNegotiation } from './negotiation.ts'
import { registerCallVideoStream, releaseCallVideoStream } from './streams.ts'

export type PeerConnection = ReturnType<typeof createPeerConnection>

export function createPeerConnection({
  connection,
  local,
  withVideo,
  onCandidate,
  onState,
  onVideo,
}: {
  /**
   * Handed over for good: close() closes it. The local stream is only borrowed, and its tracks go
   * on after close().
   */
  connection: RTCPeerConnection
  local: MediaStream
  withVideo: boolean
  onCandidate: (candidate: IceCandidatePayload) => void
  onState: (state: RTCPeerConnectionState) => void
  onVideo: (key: string | null) => void
}) {
  // Events of the browser can still arrive during and after close(); the handlers look here first.
  let closed = false
  let remote: MediaStream | undefined
  let output: HTMLAudioElement | undefined
  let videoKey: string | null = null

  // Added before any offer is made, so that the first description already contains them.
  for (const track of local.getTracks()) connection.addTrack(track, local)

  connection.onicecandidate = ({ candidate }) => {
    // The browser reports the end of its search with a null candidate, which isn't passed on.
    if (!candidate || closed) return
    const { sdpMid, sdpMLineIndex, usernameFragment } = candidate
    onCandidate({ candidate: candidate.candidate, sdpMid, sdpMLineIndex, usernameFragment })
  }
  connection.onconnectionstatechange = () => {
    if (!closed) onState(connection.connectionState)
  }
  connection.ontrack = ({ track, streams: [stream] }) => {
    // close() has already been through the remote tracks, so one that comes later is stopped here.
    if (closed) return track.stop()
    remote ??= new MediaStream()
    for (const one of stream?.getTracks() ?? [track]) remote.addTrack(one) // those it holds already stay as they are
    // Registered once, with the first picture; a call with sound alone never reports a key.
    if (!videoKey && remote.getVideoTracks().length) {
      videoKey = registerCallVideoStream(remote)
      onVideo(videoKey)
    }
    output ??= new Audio()
    output.autoplay = true
    // Setting the same stream again would make the element load anew and interrupt the sound.
    if (output.srcObject !== remote) output.srcObject = remote
    void playAgain()
  }

  async function playAgain() {
    // A browser may refuse to play before the user has done something. That is swallowed here, and
    // playAgain can be called later; before the first track it does nothing.
    await output?.play().catch(() => {})
  }

  const negotiation = createPeerNegotiation({
    // A getter, because the queue checks the state when a step's turn comes, and a copied value
    // would stay as it was at the start.
    get signalingState() {
      return connection.signalingState
    },
    createOffer: () => connection.createOffer({ offerToReceiveAudio: true, offerToReceiveVideo: withVideo }),
    createAnswer: () => connection.createAnswer(),
    setLocalDescription: (description) => connection.setLocalDescription(description),
    setRemoteDescription: (description) => connection.setRemoteDescription(description),
  })

  return {
    ...negotiation,
    // restartIce() only marks the connection; the new offer carries the change, and the caller has
    // to send it.
    restartIce() {
      connection.restartIce()
      return negotiation.createOffer()
    },
    addIceCandidate: (candidate: IceCandidatePayload) => connection.addIceCandidate(candidate),
    playAgain,
    close() {
      // Set first, so that nothing that happens during the closing is reported.
      closed = true
      releaseCallVideoStream(videoKey)
      remote?.getTracks().forEach((track) => track.stop())
      connection.close()
      output?.pause()
      if (output) output.srcObject = null
    },
  }
}
