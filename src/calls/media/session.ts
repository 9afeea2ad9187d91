// The media of one call on this computer: microphone, camera, and a connection to each other member.
import { createMatter } from '../../lib/work/matter.ts'
import type { CallMediaKind } from '../types.ts'
import { createPeerConnection, type PeerConnection } from './connection.ts'
import { readCandidate, readDescription } from './payloads.ts'
import { registerCallVideoStream, releaseCallVideoStream } from './streams.ts'
import type { CallMediaSession, CallMediaSessionOptions, CallTones, OpenCallMediaSession } from './types.ts'

/** What a computer has for calls. */
export type CallDevices = {
  /** This page can capture sound and reach others directly. */
  available: () => boolean
  /** Fails with a sentence for people. */
  permit: (kind: CallMediaKind) => Promise<void>
  capture: (constraints: MediaStreamConstraints) => Promise<MediaStream>
  connect: (configuration: RTCConfiguration) => RTCPeerConnection
  /** Inside the shell the system decides who may listen; elsewhere the browser does. */
  inShell: () => boolean
}

/**
 * An audio call passes video: false, so no camera is asked for. The sizes are ideals, not demands:
 * a camera that can't give 1280 by 720 is still taken, with whatever comes closest.
 */
const constraintsOf = (kind: CallMediaKind): MediaStreamConstraints => ({
  audio: { autoGainControl: true, echoCancellation: true, noiseSuppression: true },
  video: kind === 'video' && { width: { ideal: 1280 }, height: { ideal: 720 }, facingMode: 'user' },
})

/**
 * Goes by the error's name and returns the result, which the caller throws. The browser's own
 * error stays within reach as the cause. A name not listed here, or a value that isn't an Error,
 * comes back unchanged.
 */
function captureFailure(error: unknown, kind: CallMediaKind, inShell: boolean): unknown {
  const video = kind === 'video'
  const name = error instanceof Error ? error.name : ''
  switch (name) {
    case 'NotAllowedError':
    case 'SecurityError':
      return new Error(
        `Разрешите доступ к ${video ? 'микрофону и камере' : 'микрофону'} в настройках ${
          inShell ? 'системы для Talvek и перезапустите приложение' : 'браузера'
        }`,
        { cause: error },
      )
    case 'NotFoundError':
      return new Error(video ? 'Не найдены микрофон или камера' : 'Микрофон не найден', { cause: error })
    case 'NotReadableError':
      return new Error(
        'Не удалось включить микрофон или камеру. Закройте другие приложения, использующие устройство',
        { cause: error },
      )
    default:
      return error
  }
}

const stop = (stream: MediaStream) => stream.getTracks().forEach((track) => track.stop())

/**
 * Asks for permission before the devices are opened and makes the session last, so a failure on
 * the way leaves no session behind that somebody would have to close.
 */
export const createCallMedia =
  (devices: CallDevices, tones: CallTones): OpenCallMediaSession =>
  async (options) => {
    const { mediaKind, isCurrent } = options
    if (!devices.available()) throw new Error('На этом компьютере недоступны микрофон или WebRTC')
    const wanted = createMatter(isCurrent, 'CALL_CANCELLED')
    wanted.check()
    await wanted.still(devices.permit(mediaKind))
    const local = await devices.capture(constraintsOf(mediaKind)).catch((error: unknown) => {
      throw captureFailure(error, mediaKind, devices.inShell())
    })
    // Until openSession runs, nobody but this function holds the stream. If the call was given up
    // while the devices were opening, they must be switched off here, or the microphone would stay
    // on with nobody left to stop it.
    if (!isCurrent()) stop(local)
    wanted.check()

    // Not waited for: waking the loudspeakers can take up to 300 ms, and the session needn't be
    // late for that. Whoever answers has the ringtone stopped instead.
    if (options.outgoing) void tones.startOutgoingCallRingback()
    else tones.stopCallTones()
    return openSession(devices, tones, local, options)
  }

function openSession(
  devices: CallDevices,
  tones: CallTones,
  local: MediaStream,
  options: CallMediaSessionOptions,
): CallMediaSession {
  const withVideo = options.mediaKind === 'video'
  // Null in an audio call. Releasing null later does nothing, so close needs no case of its own.
  const localKey = withVideo ? registerCallVideoStream(local) : null
  const peers = new Map<string, PeerConnection>()
  // The browser refuses a connection over an entry without addresses, or with an empty name.
  const iceServers = options.iceServers
    .filter(({ urls }) => urls.length)
    .map(({ urls, username, credential }) => ({
      urls,
      ...(username && { username }),
      ...(credential && { credential }),
    }))
  let closed = false
  options.onLocalVideoStream(localKey)

  /** Connections are made when they are first needed. */
  function connectionWith(peer: string): PeerConnection {
    // After close, a late offer or candidate would otherwise make a new connection that nobody
    // closes.
    if (closed || !options.isCurrent()) throw new Error('CALL_CANCELLED')
    let connection = peers.get(peer)
    if (!connection) {
      connection = createPeerConnection({
        connection: devices.connect({ iceServers }),
        local,
        withVideo,
        onCandidate: (candidate) => options.onIceCandidate(peer, candidate),
        onState: (state) => options.onConnectionState(peer, state),
        onVideo: (key) => options.onRemoteVideoStream(peer, key),
      })
      // Offers, answers and candidates of one member meet in the same connection until removePeer
      // takes it out.
      peers.set(peer, connection)
    }
    return connection
  }

  // A peer without a connection is fine: nothing is closed, and its video is still reported as
  // gone. The next use of the same peer makes a new connection.
  function removePeer(peer: string) {
    const connection = peers.get(peer)
    peers.delete(peer)
    connection?.close()
    options.onRemoteVideoStream(peer, null)
  }

  return {
    // These are async so that what connectionWith or the readers throw reaches the caller as a
    // rejected promise.
    createOffer: async (peer) => connectionWith(peer).createOffer(),
    restartIce: async (peer) => connectionWith(peer).restartIce(),
    acceptOffer: async (peer, offer) => connectionWith(peer).acceptOffer(readDescription(offer)),
    acceptAnswer: async (peer, answer) => connectionWith(peer).acceptAnswer(readDescription(answer)),
    addIceCandidate: async (peer, candidate) =>
      connectionWith(peer).addIceCandidate(readCandidate(candidate)),
    removePeer,
    // The track stays in place and carries silence, so muting needs no new agreement with the
    // others, and the microphone stays open.
    setMuted(muted) {
      for (const track of local.getAudioTracks()) track.enabled = !muted
    },
    setCameraEnabled(enabled) {
      for (const track of local.getVideoTracks()) track.enabled = enabled
    },
    async restoreAudioRoute() {
      await Promise.all([...peers.values()].map((peer) => peer.playAgain()))
    },
    async close() {
      if (closed) return
      // Set before anything is released: a second close returns at once, and connectionWith
      // refuses from here on.
      closed = true
      tones.stopCallTones()
      releaseCallVideoStream(localKey)
      options.onLocalVideoStream(null)
      stop(local)
      // removePeer deletes from the map being walked. A Map allows that: the remaining keys are
      // still visited.
      for (const peer of peers.keys()) removePeer(peer)
    },
  }
}
